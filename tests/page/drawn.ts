/** Until the page has been drawn: before, what lies outside the view has only a guessed size. */
export function drawn() {
  return new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
}
