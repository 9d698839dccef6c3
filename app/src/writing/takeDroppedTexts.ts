import { SORT_DRAG_MIME } from '../hooks/drag/sortDragData';
import { readCaret } from './caret';
import { isTextEntryTarget } from './isTextEntryTarget';
import { listen } from './windowEvents';

/**
 * A word that is dragged into a text field is left to the browser. Modules and rows take all drags over them, and the word
 * would stay where it was.
 */
export function takeDroppedTexts() {
  listen('dragover', (event) => {
    if (isTextForField(event)) event.stopImmediatePropagation();
  });
  listen('drop', (event) => {
    if (!isTextForField(event)) return;
    // What shows that it would take the drag listens in the capture phase, and still hears that the drag has ended.
    const stop = (event: Event) => event.stopPropagation();
    event.target?.addEventListener('drop', stop, { once: true });
  });
  listen('input', ({ target, inputType }: WindowEventMap['input'] & Partial<InputEvent>) => {
    if (inputType !== 'insertFromDrop') return;
    // Browsers select the word in its new place, and the next letter would replace it.
    setTimeout(() => {
      const caret = readCaret(target as Element);
      caret?.field.setSelectionRange(caret.end, caret.end);
    });
  });
}

function isTextForField({ target, dataTransfer }: DragEvent) {
  const types = dataTransfer?.types ?? [];
  const isText = types.includes('text/plain') && !types.includes('Files');
  return isText && !types.includes(SORT_DRAG_MIME) && isTextEntryTarget(target);
}
