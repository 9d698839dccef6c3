import type { MouseEvent } from 'react';
import { getClickTextOffset } from '../../hooks/getClickTextOffset';
import type { Task } from '../../records/task/task';
import { toEditedText } from '../../records/task/taskEdits';

/** A task's text while it is edited. */
export type TextDraft = { opened: string; text: string; caret: number | null };

/**
 * The date stands behind the text, so that both are edited on one line. The caret begins where that
 * was clicked; beside it, and with the keyboard, one goes on with the text and not with its date.
 */
export function openDraft(task: Task, click: MouseEvent): TextDraft {
  const text = toEditedText(task);
  const clicked = getClickTextOffset(click, text);
  const isBeside =
    clicked === null || (clicked === text.length && click.target === click.currentTarget);
  return { opened: text, text, caret: isBeside ? task.text.length : clicked };
}

/** What was only looked at is not saved: another window may have changed it meanwhile. */
export function saveDraft({ opened, text }: TextDraft, save: (text: string) => boolean): boolean {
  return text === opened || save(text);
}
