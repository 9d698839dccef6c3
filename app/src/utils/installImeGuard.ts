/** For this long after a composition, an Enter may still be the one that confirmed it, as in Safari. */
export const IME_SETTLE_MS = 32;

const guards = new WeakMap<Window, () => void>();

/**
 * Keys that choose and confirm an input method's characters must not send a form, start a line or
 * trigger a shortcut, and no unfinished word may be saved. Install this before any other listener.
 */
export function installImeGuard(target: Window = window): () => void {
  const installed = guards.get(target);
  if (installed) return installed;

  const listeners = new AbortController();
  // Only one text can be composed at a time.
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
    // On phones every word is being composed, and a press on the send button must still send it.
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
  // Some events come from the window itself, which has no `closest`.
  const element = target as Partial<Element> | null;
  return (
    element?.closest?.('input, textarea, [contenteditable]:not([contenteditable="false"])') ?? null
  );
}

function swallow(event: Event) {
  event.preventDefault();
  event.stopImmediatePropagation();
}
