import { parseTaskLine } from '../../../src/records/task/captureParser';
import type { LineParser } from '../_shared/brainDumpInput';

/** Reads the dates in lines as their writer means them, whose clock is another one than the server's. */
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

/** A date that has here the day and the time that clocks show there. */
const toClockOf = (timeZone: string, moment: Date) =>
  // What this language writes can be read again.
  new Date(moment.toLocaleString('en-US', { timeZone, hourCycle: 'h23' }));

function fromClockOf(timeZone: string, shown: Date): string {
  let moment = shown.getTime();
  // The first step may lead over a night in which the clocks there change.
  for (let step = 0; step < 2; step++) {
    moment += shown.getTime() - toClockOf(timeZone, new Date(moment)).getTime();
  }
  return new Date(moment).toISOString();
}
