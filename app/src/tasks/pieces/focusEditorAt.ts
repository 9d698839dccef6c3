/** A text field, or an editor that can be used like one. */
type Editor = Pick<HTMLTextAreaElement, 'focus' | 'value' | 'setSelectionRange'>;

/** Puts the caret at a character, or behind the text. */
export function focusEditorAt(editor: Editor, offset?: number | null) {
  // On a phone, the page scrolls to the field, which the on-screen keyboard would cover. Elsewhere
  // it stays in place.
  editor.focus({ preventScroll: !matchMedia('(pointer: coarse)').matches });
  const caret = offset ?? editor.value.length;
  editor.setSelectionRange(caret, caret);
}
