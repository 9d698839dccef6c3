import { parseTaskLine } from '../../../src/records/task/captureParser';
import type { LineParser } from '../_shared/brainDumpInput';

/** Reads dates in texts by the clock of their writer, which may differ from the server's. */
export function createZoneParser(timeZone: string, now = new Date()): LineParser {
  const there = toClockOf(timeZone, now);
  return (line) => {
    const { text, date } = parseTaskLine(line, there);
    return { text, date: date?.includes('T') ? fromClockOf(timeZone, new Date(date)) : date };
  };
}

export function isTimeZone(name: unknown): boolean {
  try {
    return Boolean(new Intl.DateTimeFormat('en', { timeZone: String(name) }));
  } catch {
    return false;
  }
}

/** A date that has on this server the day and time that clocks in the time zone show. */
const toClockOf = (timeZone: string, moment: Date) =>
  // `Date` can read the format of this language.
  new Date(moment.toLocaleString('en-US', { timeZone, hourCycle: 'h23' }));

function fromClockOf(timeZone: string, shown: Date): string {
  let moment = shown.getTime();
  // The first step may cross a change between summer and winter time there. The second one corrects
  // that.
  for (let step = 0; step < 2; step++) {
    moment += shown.getTime() - toClockOf(timeZone, new Date(moment)).getTime();
  }
  return new Date(moment).toISOString();
}
