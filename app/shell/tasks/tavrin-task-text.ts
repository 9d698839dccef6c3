/*
 * Shortens a new task's text by dropping reminder notes and a leading time phrase, but only where
 * their hour and minute equal those of the due date. A text that isn't a string, or a due date
 * without a clock time, leaves the text as it came.
 */
import { parseCnNum, parseStoredDate } from '../../src/utils/dateUtils';

/** Removes from a new task's text what only repeats the time at which it is due. */
export function createdTaskText(text: unknown, dueDate: unknown): unknown {
  const due = /T\d\d:\d\d/.test(String(dueDate ?? '')) ? parseStoredDate(dueDate) : null;
  if (typeof text !== 'string' || !due) return text;
  const isDue = (hour: number, minute: number) =>
    hour === due.getHours() && minute === due.getMinutes();

  const trimmed = text.trim();
  const rest = trimmed
    .replace(REMINDER_NOTE, (note, hour, minute) =>
      isDue(Number(hour), Number(minute)) ? '' : note,
    )
    .trim()
    .replace(LEADING_TIME, (phrase, period = '', hour, half, minute = '零') =>
      isDue(toHour(parseCnNum(hour), period), half ? 30 : parseCnNum(minute)) ? '' : phrase,
    )
    .trim();
  // A text of nothing but its due time, such as "(09:30提醒)", would end up empty, so it stays.
  return rest || trimmed;
}

const REMINDER_NOTE = /[(（]\s*(\d{1,2}):(\d\d)\s*提醒\s*[)）]/g;

const LEADING_TIME =
  /^(?:[今明后]天\s*)?(?:(凌晨|早上|上午|中午|下午|晚上)\s*)?([\d零一二两三四五六七八九十]{1,3})[点:](?:(半)|([\d零一二三四五六七八九十]{1,3})分?)?\s*的?/;

function toHour(hour: number, period: string): number {
  if (period === '凌晨' && hour === 12) return 0;
  return ['下午', '晚上', '中午'].includes(period) && hour < 12 ? hour + 12 : hour;
}
