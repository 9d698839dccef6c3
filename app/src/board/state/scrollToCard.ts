/**
 * Jumps to a card, and corrects that for a few frames, while the cards around it get their full
 * height. A smooth scroll would draw all cards on its way and end far from its goal.
 */
export function scrollToCard(card: Element, place: ScrollIntoViewOptions, frames = 10) {
  card.scrollIntoView({ ...place, behavior: 'instant' });
  if (frames) requestAnimationFrame(() => scrollToCard(card, place, frames - 1));
}
