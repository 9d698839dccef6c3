type EmbedMessage = { event: 'ready' } | { event: 'resize'; height: number };

/** Any site may embed a module, so the messages tell it nothing about the user. */
function tellHost(message: EmbedMessage) {
  window.parent.postMessage({ source: 'tavrin-embed', version: 1, ...message }, '*');
}

/** Says that the module is there, and from then on how much room it would like. */
export function startTellingHost() {
  let told = 0;
  let frame = 0;
  const tellHeight = () => {
    const overflow = findOverflow();
    const height = innerHeight + overflow;
    // A frame with a border is always a little lower than asked for, and would shrink for ever.
    if (height === told || (told && !overflow)) return;
    told = height;
    tellHost({ event: 'resize', height });
  };
  const measure = () => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(tellHeight);
  };
  tellHost({ event: 'ready' });
  measure();
  new MutationObserver(measure).observe(document.body, { childList: true, subtree: true });
}

/** The module fills its frame. What does not fit, it scrolls. */
function findOverflow(): number {
  const overflows = [...document.querySelectorAll('main *')].map((element) => {
    const overflow = element.scrollHeight - element.clientHeight;
    const scrolls = overflow > 0 && /auto|scroll/.test(getComputedStyle(element).overflowY);
    return scrolls ? overflow : 0;
  });
  return Math.max(0, ...overflows);
}
