/** Prevents zooming the page with two fingers. Returns a function that ends this. */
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
