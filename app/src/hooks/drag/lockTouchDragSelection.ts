let locks = 0;
let unlock = () => {};

/** Keeps a dragging finger from selecting text, until all returned functions were called. */
export function lockTouchDragSelection(): () => void {
  if (locks === 0) unlock = lock();
  locks += 1;
  return () => {
    locks -= 1;
    if (locks === 0) unlock();
  };
}

function lock(): () => void {
  const root = document.documentElement;
  const listeners = new AbortController();
  const { signal } = listeners;
  const prevent = (event: Event) => event.preventDefault();
  const selection = getSelection();
  const deselect = () => selection?.removeAllRanges();
  const caret = selection?.rangeCount ? selection.getRangeAt(0) : null;

  root.setAttribute('data-touch-drag-active', '');
  document.addEventListener('selectstart', prevent, { capture: true, signal });
  document.addEventListener('contextmenu', prevent, { capture: true, signal });
  document.addEventListener('selectionchange', deselect, { signal });
  deselect();
  return () => {
    listeners.abort();
    root.removeAttribute('data-touch-drag-active');
    // Whoever moves a task in mid-sentence goes on at the same place.
    const field = document.activeElement as HTMLElement | null;
    const isWriting = field?.isContentEditable && caret && field.contains(caret.startContainer);
    if (!isWriting) return;
    // React may have put the caret at the start of the text, and only one range can be selected.
    deselect();
    selection?.addRange(caret);
  };
}
