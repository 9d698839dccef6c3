/**
 * The place of the board's bar with its composer, which floating messages and players leave free. The
 * large view has a bar of its own, later in the page than the board's usual one.
 */
export function getBoardBarBox(): DOMRect | undefined {
  return [...document.querySelectorAll('[data-board-bar]')].at(-1)?.getBoundingClientRect();
}
