import type { BoardItem } from '../../records/card/boardItem';

/**
 * Ticks a box in the card's text or clears it. The box is in the given line, counted from 1. If the
 * text has changed since it was drawn, the first box with the same state and words is taken.
 */
export function toggleChecklistLine(
  card: BoardItem,
  text: string,
  checked: boolean,
  now = new Date().toISOString(),
  line = 0,
): BoardItem {
  const lines = card.content.split('\n');
  const isMeant = (written = '', boxes: RegExp) => {
    const [box, mark] = written.match(boxes) ?? [];
    return box && (mark !== ' ') === checked && written.slice(box.length).trim() === text.trim();
  };
  const clicked = isMeant(lines[line - 1], ANY_BOX)
    ? line - 1
    : lines.findIndex((written) => isMeant(written, LIST_BOX));
  if (clicked < 0) return card;
  const content = lines
    .map((written, place) =>
      place === clicked ? written.replace(/\[[ xX]\]/, checked ? '[ ]' : '[x]') : written,
    )
    .join('\n');
  return { ...card, content, updatedAt: now };
}

/** A box anywhere in a line, for example after a number or in a quotation. */
const ANY_BOX = /^.*?\[([ xX])\]/;
const LIST_BOX = /^\s*[-*]\s+\[([ xX])\]/;
