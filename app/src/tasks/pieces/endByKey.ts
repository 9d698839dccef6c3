import type { KeyboardEvent } from 'react';
import { flushSync } from 'react-dom';
import { awaitNextEntry } from '../../services/useUndoKey';
import { readCaret } from '../../writing/caret';
import { isTextEntryTarget } from '../../writing/isTextEntryTarget';
import { focusEditorAt } from './focusEditorAt';

/**
 * Ends an edit that was finished by a key. After Enter, one goes on typing as in any list, so the
 * field for the task's next step gets the focus. Else, the text that takes the place of the editor does.
 */
export function endByKey({ key, currentTarget }: KeyboardEvent, end: () => void) {
  const row = currentTarget.closest('li');
  const task = currentTarget.closest<HTMLElement>('li:has([data-next-step])');
  const list = currentTarget.closest('section');
  flushSync(end);
  // A text that could not be saved is still in its editor.
  if (isTextEntryTarget(document.activeElement)) return;
  // With a new date, the task may have moved to another list.
  const field = `[data-record-id="${CSS.escape(task?.dataset.recordId ?? '')}"] [data-next-step]`;
  const next = key === 'Enter' && task && list?.querySelector<HTMLTextAreaElement>(field);
  if (next) {
    focusEditorAt(next);
    if (!next.value) awaitNextEntry(next);
  } else if (document.activeElement === document.body) {
    row?.querySelector<HTMLElement>('[data-row-start]')?.focus({ preventScroll: true });
  }
}

/** A press beside an emptied step removes it, and may put the caret into an empty field. Undo there still means the step. */
export function awaitUndo() {
  setTimeout(() => {
    const caret = readCaret(document.activeElement);
    if (caret?.text === '') awaitNextEntry(caret.field);
  });
}
