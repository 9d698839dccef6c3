/** Some browsers tell of the confirming key only after the composition that it confirmed. */
export const IME_SETTLE_MS = 32;

const guards = new WeakMap<Window, () => void>();

/**
 * Keeps the keys that choose and confirm an input method's characters from sending a form, opening
 * a line or pressing a shortcut, and half a word from being saved. Install it before all else listens.
 */
export function installImeGuard(target: Window = window): () => void {
  const installed = guards.get(target);
  if (installed) return installed;

  const listeners = new AbortController();
  // Only one text is composed at a time.
  let editor: Element | null = null;
  let composing = false;
  let cutByBlur = false;
  let endedAt = Number.NEGATIVE_INFINITY;
  const isSettling = (event: Event) => event.timeStamp - endedAt < IME_SETTLE_MS;

  listen(['compositionstart'], (event) => {
    editor = editorOf(event);
    composing = true;
    cutByBlur = false;
  });
  listen(['compositionend'], (event) => {
    composing = false;
    endedAt = event.timeStamp;
  });
  listen(['keydown', 'keypress', 'keyup'], (event) => {
    const typedIn = editorOf(event);
    if (!typedIn) return;
    if (event.isComposing || event.keyCode === 229 || (composing && typedIn === editor)) {
      editor = typedIn;
      endedAt = event.timeStamp;
      event.stopImmediatePropagation();
    } else if (typedIn === editor && isSettling(event) && /^(Enter|Escape)$/.test(event.key)) {
      swallow(event);
    }
  });
  listen(['submit'], (event) => {
    const isOurs = (event.target as Element).contains(editor);
    if (isOurs && (composing || isSettling(event))) swallow(event);
  });
  listen(['blur', 'focusout'], (event) => {
    if (editorOf(event) !== editor || !(composing || cutByBlur)) return;
    composing = false;
    cutByBlur = true;
    endedAt = event.timeStamp;
    event.stopImmediatePropagation();
  });
  listen(['focusin'], () => {
    cutByBlur = false;
  });
  listen(['click'], (event) => {
    // On a phone every word is composed, and whoever presses the send button means it.
    if (event.detail === 0 || editorOf(event)) return;
    composing = false;
    endedAt = Number.NEGATIVE_INFINITY;
  });

  const dispose = () => {
    listeners.abort();
    guards.delete(target);
  };
  guards.set(target, dispose);
  return dispose;

  function listen<Type extends keyof WindowEventMap>(
    types: Type[],
    hear: (event: WindowEventMap[Type]) => void,
  ) {
    for (const type of types) {
      target.addEventListener(type, hear, { capture: true, signal: listeners.signal });
    }
  }
}

function editorOf({ target }: Event): Element | null {
  // The window itself gets events too.
  const element = target as Partial<Element> | null;
  return (
    element?.closest?.('input, textarea, [contenteditable]:not([contenteditable="false"])') ?? null
  );
}

function swallow(event: Event) {
  event.preventDefault();
  event.stopImmediatePropagation();
}
