/** Keeps the page from being zoomed by a pinch. Answers what takes the guard away again. */
export function installGestureZoomGuard(): () => void {
  if (typeof document === 'undefined') return () => {};
  const guard = new AbortController();
  const options = { passive: false, signal: guard.signal };
  const block = (event: Event) => event.preventDefault();
  document.addEventListener('gesturestart', block, options);
  document.addEventListener('gesturechange', block, options);
  document.addEventListener(
    'touchmove',
    (event) => {
      if (event.touches.length > 1) event.preventDefault();
    },
    options,
  );
  return () => guard.abort();
}
