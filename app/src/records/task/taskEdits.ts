import {
  dateOnlyFromDate,
  formatDateForInput,
  parseDateFromText,
  parseStoredDate,
  parseTaskInput,
  type TaskInput,
} from '../../utils/dateUtils';
import { mergeTexts } from '../mergeTexts';
import { dropDates, parseTaskLine } from './captureParser';
import type { Task } from './task';

type Editable = Pick<Task, 'text' | 'dueDate'>;

/**
 * The text with which an editor opens. The date stands behind the text of the task, so that both
 * can be edited on one line.
 */
export function toEditedText({ text, dueDate }: Editable): string {
  const date = formatDateForInput(dueDate);
  return date ? `${text} ${date}` : text;
}

/**
 * Applies an edited text to a task. If the date was deleted from the text, the task loses its date.
 * If only a date is left, the task keeps its words. Changes that another window made since the
 * editor opened are kept.
 */
export function applyEditedText(task: Task, edited: string, opened: Editable = task): Task {
  const before = readEdited(toEditedText(opened), opened);
  const { text, date } = readEdited(edited, opened);
  const isEdited = text !== '' && text !== before.text;
  // A text from outside may hold a date that nobody has read yet. The edit takes it out of the text.
  const isUnread = isEdited && date !== null && !opened.dueDate;
  return {
    ...task,
    text: isEdited ? mergeTexts(opened.text, task.text, text) : task.text,
    dueDate:
      date === before.date && !isUnread ? (task.dueDate ?? null) : mergeDates(opened, task, date),
  };
}

/**
 * Applies the text of a date field. An empty text removes the date. Words that are no date go into the text of the
 * task, where the user finds them.
 */
export function applyEditedDueDate(task: Task, edited: string, opened: Editable = task): Task {
  if (!edited.trim()) return { ...task, dueDate: null };
  // Users know the `@` from the composer. Further digits behind a time begin the next word.
  const typed = edited.replace(/[@＠]/g, '').replace(/(\d\d:\d\d)(?=\d)/g, '$1 ');
  const words = typed.trim().split(/\s+/);
  for (let count = words.length; count > 0; count--) {
    const tag = words.slice(0, count).join(' ');
    const found = parseDateFromText(tag);
    if (!found) continue;
    // A time alone is that of the day which the task has.
    const day = found.isTimeOnly ? parseStoredDate(opened.dueDate) : null;
    const date = (day && parseDateFromText(tag, day)) ?? found;
    const dueDate = date.isDateOnly ? dateOnlyFromDate(date) : date.toISOString();
    const text = [task.text, ...words.slice(count)].join(' ');
    return { ...task, text, dueDate: mergeDates(opened, task, dueDate) };
  }
  return { ...task, text: `${task.text} ${edited.trim()}` };
}

/** If another window has changed the day meanwhile, and only the time was edited here, both changes stay. */
function mergeDates(opened: Editable, stored: Editable, edited: string | null): string | null {
  const before = formatDateForInput(opened.dueDate);
  const after = formatDateForInput(stored.dueDate);
  if (after === before || !after || !edited) return edited;
  return parseTaskInput(mergeTexts(before, after, formatDateForInput(edited))).date;
}

function readEdited(edited: string, opened: Editable): TaskInput {
  const [before, tag, after] = splitAtDate(edited, opened);
  // The editor also added the blank before the date. It is removed if Chinese words or punctuation
  // follow, which need no blank.
  const isJoined = /^[\p{sc=Han}\p{Pe}\p{Po}]/u.test(after);
  const words = (isJoined ? before.replace(/ $/, '') : before) + after;
  return {
    text: dropDates(words),
    date: parseTaskLine(withDateFirst(`${before}${tag} ${after}`, opened)).date,
  };
}

/**
 * Moves the old date to the start of the line. The parser takes the last of several dates, so it
 * takes one that the user has added, even in front of the old one.
 */
function withDateFirst(line: string, { dueDate }: Editable): string {
  const written = formatDateForInput(dueDate);
  const words = ` ${line} `.replace(/\s/g, ' ').split(` ${written} `);
  return words.length > 1 ? `${written} ${words.join(' ')}` : line;
}

/**
 * Splits the text around the date that the editor wrote, if the user went on writing behind the
 * date without a blank. Text that changes the day belongs to the date, as 下午3点 ("3 pm") does, or a
 * further digit, unless it counts what follows, as in "5 apples". If the date stands apart or is gone,
 * everything is in the first part.
 */
function splitAtDate(edited: string, { dueDate }: Editable): [string, string, string] {
  const written = formatDateForInput(dueDate);
  const tag = edited.includes(written) ? written : (edited.match(WRITTEN_DATE)?.at(-1) ?? '');
  const start = edited.lastIndexOf(tag);
  const after = edited.slice(start + tag.length);
  const [word = ''] = /^\S*/.exec(after) ?? [];
  // The editor writes a time in full, so nothing behind it can belong to it.
  const isChanged =
    !tag.includes(':') && !/^\d+\s+[^\s@＠]/.test(after) && parseDateFromText(tag.slice(1) + word);
  return written && tag && word && !isChanged
    ? [edited.slice(0, start), tag, after]
    : [edited, '', ''];
}

/** The date as the editor writes it, in which the user may have changed the day. */
const WRITTEN_DATE = /@\d{4}\.\d{1,2}\.\d{1,2}(?: @\d\d:\d\d)?/g;
