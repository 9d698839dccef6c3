const KEYBOARD_KEYS = /^(Tab|Enter| |Escape|Arrow(Up|Down|Left|Right)|Home|End|PageUp|PageDown)$/;

/** Keeps on the root whether the user came by `pointer` or `keyboard`, for focus rings. */
export function installInputModalityTracking(page: Document = document): () => void {
  const root = page.documentElement;
  const listeners = new AbortController();
  const options = { capture: true, passive: true, signal: listeners.signal };
  const notePointer = () => root.setAttribute('data-focus-input', 'pointer');

  notePointer();
  for (const type of ['pointerdown', 'mousedown', 'touchstart']) {
    page.addEventListener(type, notePointer, options);
  }
  page.addEventListener(
    'keydown',
    (event) => {
      const { key, metaKey, ctrlKey, altKey, isComposing } = event;
      if (metaKey || ctrlKey || altKey || isComposing || !KEYBOARD_KEYS.test(key)) return;
      root.setAttribute('data-focus-input', 'keyboard');
    },
    options,
  );
  return () => {
    listeners.abort();
    root.removeAttribute('data-focus-input');
  };
}
