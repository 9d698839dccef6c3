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
  const deselect = () => getSelection()?.removeAllRanges();

  root.setAttribute('data-touch-drag-active', '');
  document.addEventListener('selectstart', prevent, { capture: true, signal });
  document.addEventListener('contextmenu', prevent, { capture: true, signal });
  document.addEventListener('selectionchange', deselect, { signal });
  deselect();
  return () => {
    listeners.abort();
    root.removeAttribute('data-touch-drag-active');
  };
}
