import { readCaret } from './caret';
import { listen } from './windowEvents';

/**
 * Without a focused field, the browser's undo key changes the field that was edited last. That
 * would destroy a draft while the user means to undo something else.
 *
 * What returns to a focused field is not selected, or else the next letter would replace it.
 */
export function keepUndoInFocus() {
  document.addEventListener(
    'beforeinput',
    (event) => {
      const field = event.target as Element;
      if (!/^history/.test(event.inputType) || field.contains(document.activeElement)) return;
      event.preventDefault();
      // Editors with their own undo must not get this event either.
      event.stopPropagation();
    },
    true,
  );
  listen('keydown', ({ key, ctrlKey, metaKey }) => {
    if (!(ctrlKey || metaKey) || key.toLowerCase() !== 'z') return;
    setTimeout(() => {
      const caret = readCaret(document.activeElement);
      caret?.field.setSelectionRange(caret.end, caret.end);
    });
  });
}
