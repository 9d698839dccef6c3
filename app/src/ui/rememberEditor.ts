import { flushSync } from 'react-dom';
import type { Caret } from '../services/caret';

type Field = Caret['field'];

/**
 * Remembers in which row of a list somebody is writing, because the editor closes as soon as it loses the focus. The
 * answer opens the same editor in another view of the list, by the buttons that are there for the keyboard.
 */
export function rememberEditor(written: Field) {
  const { boardMention: name } = written.dataset;
  const editor = `[data-board-mention="${name}"]`;
  // Only the date has no such name. Its field is in a closed row.
  const rows = name ? findRows(written) : [];

  return (view: Element | null): Field | undefined => {
    let row = view;
    for (const selector of rows) {
      // The days of a calendar show the same tasks, without a way to open them there.
      row = row?.querySelector(`${selector}:has(${OPENER})`) ?? null;
      const opener = row?.querySelector<HTMLElement>(OPENER);
      if (opener?.ariaExpanded === 'false') flushSync(() => opener.click());
    }
    if (!row || !rows.length) return;
    const open = row.querySelector<Field>(editor);
    if (open) return open;
    flushSync(() => row.querySelector<HTMLElement>(OPENER)?.click());
    return row.querySelector<Field>(editor) ?? undefined;
  };
}

/** Opens a closed row, or the editor of the text in an open one. */
const OPENER = ':is([data-row-start], button[aria-expanded])';

/** The row of a task and, inside, that of its step. */
function findRows(element: Element): string[] {
  const row = element.parentElement?.closest('li');
  if (!row) return [];
  const name = ROW_NAMES.find((name) => row.hasAttribute(name));
  return name ? [...findRows(row), `[${name}="${CSS.escape(row.getAttribute(name) ?? '')}"]`] : [];
}

const ROW_NAMES = ['data-braindump-task-id', 'data-braindump-subtask-id', 'data-schedule-payload'];
