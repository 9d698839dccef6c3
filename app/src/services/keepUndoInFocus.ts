/**
 * With no text in focus, the browser's undo key takes back what was typed last, in whatever field
 * that was: a draft would go while its author means to undo something else.
 */
export function keepUndoInFocus(page: Document = document) {
  page.addEventListener(
    'beforeinput',
    (event) => {
      const field = event.target as Element;
      if (!/^history/.test(event.inputType) || field.contains(page.activeElement)) return;
      event.preventDefault();
      // An editor with a history of its own must not hear of it either.
      event.stopPropagation();
    },
    true,
  );
}
