/** Waits until the page is drawn. Until then, elements outside the view have a guessed size. */
export function drawn() {
  return new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
}
