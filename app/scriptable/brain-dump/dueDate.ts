/*
 * Turns stored due dates into short labels and sorts them into overdue, today or later, by the
 * phone's local time.
 */
import { dateOnlyFromDate, isDateOnlyString, parseStoredDate } from '../../src/utils/dateUtils';

export function labelDate(value: unknown): string {
  if (!value) return '';
  // A value that is set but can't be read still gets a generic label, unlike an empty one.
  const date = parseStoredDate(value);
  if (!date) return '日期';
  return isDateOnlyString(value) ? labelDay(date) : `${labelDay(date)} ${labelTime(date)}`;
}

const labelDay = (date: Date) => `${date.getMonth() + 1}/${date.getDate()}`;

export const labelTime = (date: Date) =>
  [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');

/** Whether a due date is today or past, and how it is labelled. */
export function readDueDay(value: unknown) {
  const date = parseStoredDate(value);
  if (!date) return null;
  // Whole days are compared, so a task due at 09:00 today is not overdue at 10:00.
  const day = dateOnlyFromDate(date);
  const today = dateOnlyFromDate(new Date());
  const isOverdue = day < today;
  const isToday = day === today;
  return { isOverdue, isToday, label: isOverdue ? '已逾期' : isToday ? '今天' : labelDay(date) };
}
