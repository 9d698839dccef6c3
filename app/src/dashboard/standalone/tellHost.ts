type EmbedMessage = { event: 'ready' } | { event: 'resize'; height: number };

/** Any site may embed a module, so these messages must not contain anything about the user. */
function tellHost(message: EmbedMessage) {
  window.parent.postMessage({ source: 'tavrin-embed', version: 1, ...message }, '*');
}

/** Tells the other site that the module is ready, and from then on the height that it needs. */
export function startTellingHost() {
  let told = 0;
  let frame = 0;
  const tellHeight = () => {
    const overflow = findOverflow();
    const height = innerHeight + overflow;
    // A frame with a border is a little lower than asked for, and would otherwise shrink for ever.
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

/** How much is hidden: the module fills its frame, and scrolls what does not fit. */
function findOverflow(): number {
  const overflows = [...document.querySelectorAll('main *')].map((element) => {
    const overflow = element.scrollHeight - element.clientHeight;
    const scrolls = overflow > 0 && /auto|scroll/.test(getComputedStyle(element).overflowY);
    return scrolls ? overflow : 0;
  });
  return Math.max(0, ...overflows);
}
