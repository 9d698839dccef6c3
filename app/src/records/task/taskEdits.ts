import {
  dateOnlyFromDate,
  formatDateForInput,
  parseDateFromText,
  type TaskInput,
} from '../../utils/dateUtils';
import { mergeTexts } from '../mergeTexts';
import { parseTaskLine } from './captureParser';
import type { Task } from './task';

type Editable = Pick<Task, 'text' | 'dueDate'>;

/** What an editor opens with: the date stands behind the text, so that both are edited on one line. */
export function toEditedText({ text, dueDate }: Editable): string {
  const date = formatDateForInput(dueDate);
  return date ? `${text} ${date}` : text;
}

/**
 * Without the date in its editor, a task has none any more, while words are never lost to an edit
 * that leaves only the date. What another window changed since the editor opened stays, too.
 */
export function applyEditedText(task: Task, edited: string, opened: Editable = task): Task {
  const before = readEdited(toEditedText(opened), opened);
  const { text, date } = readEdited(edited, opened);
  return {
    ...task,
    text: text && text !== before.text ? mergeTexts(opened.text, task.text, text) : task.text,
    dueDate: date === before.date ? (task.dueDate ?? null) : date,
  };
}

/** An empty field takes the date away, and what is no date changes nothing. */
export function applyEditedDueDate(task: Task, edited: string): Task {
  if (!edited.trim()) return { ...task, dueDate: null };
  const date = parseDateFromText(edited);
  if (!date) return task;
  return { ...task, dueDate: date.isDateOnly ? dateOnlyFromDate(date) : date.toISOString() };
}

function readEdited(edited: string, opened: Editable): TaskInput {
  const [before, tag, after] = splitAtDate(edited, opened);
  // The blank before the date is the editor's, too. Chinese words and punctuation need none.
  const isJoined = /^[\p{sc=Han}\p{Pe}\p{Po}]/u.test(after);
  const words = (isJoined ? before.replace(/ $/, '') : before) + after;
  return {
    // Line by line, because the parser makes one line of a text that has a date.
    text: words.replace(/\S.*/g, (line) => parseTaskLine(line).text).trim(),
    date: parseTaskLine(withDateFirst(`${before}${tag} ${after}`, opened)).date,
  };
}

/** The last of several dates counts, and one that somebody adds counts also in front of the old one. */
function withDateFirst(line: string, { dueDate }: Editable): string {
  const written = formatDateForInput(dueDate);
  const words = ` ${line} `.replace(/\s/g, ' ').split(` ${written} `);
  return words.length > 1 ? `${written} ${words.join(' ')}` : line;
}

/**
 * The editor itself wrote the date there, so it ends where it ended also when one writes on without
 * a blank. Only what makes another date of it belongs to it, as 下午3点 does. The middle is empty when
 * the date stands apart or is gone.
 */
function splitAtDate(edited: string, { dueDate }: Editable): [string, string, string] {
  const written = formatDateForInput(dueDate);
  const tag = edited.includes(written) ? written : (edited.match(WRITTEN_DATE)?.at(-1) ?? '');
  const start = edited.lastIndexOf(tag);
  const end = start + tag.length;
  const [token = ''] = /^\S*/.exec(edited.slice(edited.lastIndexOf('@', end - 1) + 1)) ?? [];
  const isApart = !/^\S/.test(edited.slice(end)) || parseDateFromText(token);
  return written && tag && !isApart
    ? [edited.slice(0, start), tag, edited.slice(end)]
    : [edited, '', ''];
}

/** Someone may have written another day into it. */
const WRITTEN_DATE = /@\d{4}\.\d{1,2}\.\d{1,2}(?: @\d\d:\d\d)?/g;
