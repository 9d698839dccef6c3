import type { MouseEvent } from 'react';
import { getClickTextOffset } from '../../hooks/getClickTextOffset';
import type { Task } from '../../records/task/task';
import { formatDateForInput } from '../../utils/dateUtils';

/** A task's text while it is edited. */
export type TextDraft = { opened: string; text: string; caret: number | null };

/** Begins where the text was clicked. Beside it one goes on with the text, and not with its date. */
export function openDraft(task: Task, click: MouseEvent): TextDraft {
  const text = getEditText(task);
  const clicked = getClickTextOffset(click, text);
  const isBeside =
    clicked === null || (clicked === text.length && click.target === click.currentTarget);
  return { opened: text, text, caret: isBeside ? task.text.length : clicked };
}

/** What was only looked at is not saved: another window may have changed it meanwhile. */
export function saveDraft({ opened, text }: TextDraft, save: (text: string) => boolean): boolean {
  return text === opened || save(text);
}

/** The date stands behind the text, so that both are edited on one line. */
export function getEditText({ text, dueDate }: Task): string {
  const date = formatDateForInput(dueDate);
  return date ? `${text} ${date}` : text;
}
