import type { BoardItem } from '../records/card/boardItem';

/**
 * Turns over the box that shows this state before this text: the one in the given line, counted from
 * 1, or the first of its kind where the text has changed since.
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

/** In a line that is known to hold one, also behind a number or in a quotation. */
const ANY_BOX = /^.*?\[([ xX])\]/;
const LIST_BOX = /^\s*[-*]\s+\[([ xX])\]/;
