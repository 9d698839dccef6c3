const KEYBOARD_KEYS = /^(Tab|Enter| |Escape|Arrow(Up|Down|Left|Right)|Home|End|PageUp|PageDown)$/;

/**
 * Marks the root element with `pointer` or `keyboard`, whichever was used last, and the focused
 * element if it needs no focus ring. If the ring depended on the root, each change would restyle
 * the page.
 */
export function installInputModalityTracking(page: Document = document): () => void {
  const root = page.documentElement;
  const listeners = new AbortController();
  const options = { capture: true, passive: true, signal: listeners.signal };
  let quiet: Element | null = null;

  const quieten = (element: Element | null) => {
    if (quiet !== element) quiet?.removeAttribute('data-focus-quiet');
    quiet = element;
    quiet?.setAttribute('data-focus-quiet', '');
  };
  const isByPointer = () => root.dataset.focusInput === 'pointer';
  const note = (input: 'pointer' | 'keyboard') => {
    if (root.dataset.focusInput === input) return;
    root.dataset.focusInput = input;
    quieten(isByPointer() ? page.activeElement : null);
  };

  note('pointer');
  for (const type of ['pointerdown', 'mousedown', 'touchstart']) {
    page.addEventListener(type, () => note('pointer'), options);
  }
  page.addEventListener(
    'keydown',
    (event) => {
      const { key, metaKey, ctrlKey, altKey, isComposing } = event;
      if (metaKey || ctrlKey || altKey || isComposing || !KEYBOARD_KEYS.test(key)) return;
      note('keyboard');
    },
    options,
  );
  page.addEventListener(
    'focusin',
    ({ target }) => quieten(isByPointer() ? (target as Element) : null),
    options,
  );
  return () => {
    listeners.abort();
    quieten(null);
    root.removeAttribute('data-focus-input');
  };
}
