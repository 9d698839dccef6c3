/**
 * Without a focused field, the browser's undo key changes the field that was edited last. That
 * would destroy a draft while the user means to undo something else.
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
}
