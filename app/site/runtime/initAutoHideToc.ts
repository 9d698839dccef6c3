/**
 * Fades the table of contents out on wide screens and back in on scrolling, pointing or focus. The
 * attribute `data-toc-visible` carries the state and the added style reads it. Each sign of use
 * restarts one shared timer, which hides the contents after a second unless the reader is inside.
 */
const HIDE_DELAY_MS = 1000;
const DESKTOP = '(min-width: 768px)';
const STYLE_ID = 'tavrin-toc-autohide-style';
const STYLE = `@media ${DESKTOP} {
  .toc-nav { transition: opacity 0.25s; }
  .toc-nav:not([data-toc-visible="true"]) { opacity: 0; pointer-events: none; }
}`;

/** Hides the table of contents of a wide page, except while the reader scrolls or uses it. */
export function initAutoHideToc() {
  const toc = document.querySelector<HTMLElement>('.toc-nav');
  if (!toc) return;
  if (!document.getElementById(STYLE_ID)) {
    document.head.append(
      Object.assign(document.createElement('style'), { id: STYLE_ID, textContent: STYLE }),
    );
  }
  const desktop = matchMedia(DESKTOP);
  let isInside = false;
  let hiding: ReturnType<typeof setTimeout> | undefined;

  const showToc = () => {
    if (!desktop.matches) return;
    toc.dataset.tocVisible = 'true';
    clearTimeout(hiding);
    hiding = setTimeout(() => {
      if (!isInside) delete toc.dataset.tocVisible;
    }, HIDE_DELAY_MS);
  };
  const enter = () => {
    isInside = true;
    showToc();
    // `showToc` has just started the timer. It must not run while the reader is inside.
    clearTimeout(hiding);
  };
  const leave = () => {
    isInside = false;
    showToc();
  };
  const resetForViewport = () => {
    clearTimeout(hiding);
    // The style has no effect on narrow screens, where the contents simply stay marked as visible.
    if (desktop.matches) delete toc.dataset.tocVisible;
    else toc.dataset.tocVisible = 'true';
  };

  window.addEventListener('scroll', showToc, { passive: true });
  window.addEventListener('wheel', showToc, { passive: true });
  toc.addEventListener('pointerenter', enter);
  toc.addEventListener('focusin', enter);
  toc.addEventListener('pointerleave', leave);
  // When focus moves between two links inside, `focusout` starts the timer and the `focusin` right
  // after it stops it again.
  toc.addEventListener('focusout', leave);
  desktop.addEventListener('change', resetForViewport);
  resetForViewport();
}
