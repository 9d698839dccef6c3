// For pages that show a module of Tavrin: <iframe data-tavrin-embed src="https://…/embed/clock">.
// Their frames grow with the module, and tell what happens in it as `tavrin:…` events.
(() => {
  const MODULES = 'clock|brain-dump|board|calendar|menu|breath|radar';
  const ROUTE = new RegExp(`^/embed/(?:${MODULES})(?:\\.html)?/?$`);
  const SMALLEST = 320;
  const LARGEST = 1600;

  /** The frames that may speak, each with the origin that it had when it was found. */
  const registry = new Map();

  function mount() {
    for (const frame of document.querySelectorAll('iframe[data-tavrin-embed]')) {
      const address = registry.has(frame) ? null : readAddress(frame);
      if (!address) continue;
      registry.set(frame, address.origin);
      frame.title ||= 'TAVRIN';
    }
    for (const frame of registry.keys()) {
      if (!frame.isConnected) registry.delete(frame);
    }
  }

  function readAddress(frame) {
    try {
      const address = new URL(frame.getAttribute('src') ?? '', document.baseURI);
      return /^https?:$/.test(address.protocol) && ROUTE.test(address.pathname) ? address : null;
    } catch {
      return null;
    }
  }

  window.addEventListener('message', ({ data, source, origin }) => {
    if (data?.source !== 'tavrin-embed' || data.version !== 1) return;
    for (const [frame, allowed] of registry) {
      if (source !== frame.contentWindow || origin !== allowed) continue;
      if (data.event === 'resize' && frame.dataset.tavrinResize !== 'false') {
        resize(frame, data.height);
      }
      frame.dispatchEvent(new CustomEvent(`tavrin:${data.event}`, { bubbles: true, detail: data }));
    }
  });

  function resize(frame, height) {
    if (!Number.isFinite(height)) return;
    const fitting = `${Math.min(Math.max(Math.ceil(height), SMALLEST), LARGEST)}px`;
    if (frame.style.height !== fitting) frame.style.height = fitting;
  }

  mount();
  new MutationObserver(mount).observe(document.documentElement, { childList: true, subtree: true });
})();
