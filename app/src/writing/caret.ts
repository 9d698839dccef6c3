import { flushSync } from 'react-dom';

type Field = HTMLElement &
  Pick<HTMLTextAreaElement, 'value' | 'selectionStart' | 'selectionEnd' | 'setSelectionRange'> & {
    isComposing?: boolean;
  };
export type Caret = {
  field: Field;
  text: string;
  start: number;
  end: number;
  /** Selects the record to which the text belongs: a task, then its step. Empty for a new record. */
  rows: readonly string[];
};

/** Where somebody is writing. Null if the element is no field for texts. */
export function readCaret(element: Element | null): Caret | null {
  const field = element as Field | null;
  const { selectionStart: start, selectionEnd: end } = field ?? {};
  return field && typeof start === 'number' && typeof end === 'number'
    ? { field, text: field.value, start, end, rows: listRows(field) }
    : null;
}

/** Whether the caret is in a text, or in the editor of a record, which may still be empty. */
export function isWriting(): boolean {
  const caret = readCaret(document.activeElement);
  return caret !== null && (caret.text !== '' || caret.rows.length > 0);
}

/** Whether an input method composes a word. Until it is done, its field can't show another text. */
export const isComposing = () =>
  (document.activeElement as Partial<Field> | null)?.isComposing === true;

/** Waits for the end of the word that an input method composes, which a new focus would cut in two. */
export function afterWord(act: () => void) {
  if (!isComposing()) return act();
  const next = () => setTimeout(afterWord, 0, act);
  document.activeElement?.addEventListener('compositionend', next, { once: true });
}

function listRows(element: Element): string[] {
  const row = element.parentElement?.closest<HTMLElement>(RECORD);
  if (!row) return [];
  const id = CSS.escape(row.dataset.recordId ?? '');
  // A task gets a new id when it is deleted or restored. Its texts go with it, but not the field for a new step.
  const moved = element.matches('.composer-field') ? '' : `, [data-former-ids~="${id}"]`;
  return [...listRows(row), `:is([data-record-id="${id}"]${moved})`];
}

let reopened: Caret | null = null;

/** The text and the caret of the editor that `findField` is opening again. Null if the user opens one. */
export const getReopened = () => reopened;

/**
 * The field in which the user was writing, or the one that has taken its place in `view`. The editor of a record
 * closes as soon as it loses the focus, and is opened again here.
 */
export function findField(view: Element, caret: Caret): Field | undefined {
  const { field: written, rows } = caret;
  if (view.contains(written)) return written;
  const opener = `[data-opens="${CSS.escape(written.dataset.boardMention || (written.ariaLabel ?? ''))}"]`;
  let row: Element | null = null;
  for (const selector of rows) {
    row = (row ?? view).querySelector(selector);
    if (!row || !isUsable(row)) return;
    const start = row.querySelector(START);
    if (start?.ariaExpanded === 'false' && !row.querySelector(opener)) press(start);
  }
  const findSame = () =>
    [...(row ?? view).querySelectorAll<Field>('[aria-label]')].find(
      (field) =>
        field.ariaLabel === written.ariaLabel && field.closest(RECORD) === row && readCaret(field),
    );
  const open = findSame();
  if (open || !row) return open;
  reopened = caret;
  press(row.querySelector(opener) ?? row.querySelector(START));
  reopened = null;
  return findSame() ?? readCaret(document.activeElement)?.field;
}

/** The end of the field for new texts in this part of the page. */
export function findComposer(view: Element): Caret | undefined {
  const composer = readCaret([...view.querySelectorAll(COMPOSER)].find(isUsable) ?? null);
  if (!composer) return;
  const { length } = composer.text;
  return { ...composer, start: length, end: length };
}

const COMPOSER = '.composer-field:not([data-record-id] *)';

/** Whether the user sees the element and can reach it. */
export const isUsable = (element: Element) =>
  element.checkVisibility({ checkVisibilityCSS: true }) && !element.closest('[inert]');

const RECORD = '[data-record-id]';

/** Opens a row, and then its text. */
export const START = '[data-row-start]:not([inert] *)';

export function press(opener: Element | null) {
  // The text of a card opens by a double click.
  const type = opener?.matches('button') ? 'click' : 'dblclick';
  flushSync(() => opener?.dispatchEvent(new MouseEvent(type, { bubbles: true })));
}

export function putCaret({ field, text, start, end }: Omit<Caret, 'rows'>) {
  field.focus({ preventScroll: true });
  const before = text.slice(0, start);
  // A new text may have been continued elsewhere meanwhile, such as a step in the preview of its task.
  const isEnd = start === text.length && field.matches('.composer-field');
  const { length } = field.value;
  if (field.value.startsWith(before)) {
    return isEnd ? field.setSelectionRange(length, length) : field.setSelectionRange(start, end);
  }
  // If the text was stored meanwhile, its date has moved to the end, and a space after the last word is gone.
  const [word = ''] = before.match(/\S+(?=\s*$)/) ?? [];
  const found = field.value.lastIndexOf(word);
  const place = found < 0 ? length : found + word.length;
  field.setSelectionRange(place, place);
  if (found >= 0 && /\s$/.test(before)) document.execCommand('insertText', false, ' ');
}
