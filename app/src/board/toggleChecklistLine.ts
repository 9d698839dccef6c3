import type { BoardItem } from '../records/card/boardItem';

/** Turns over the first box that shows this state before this text. */
export function toggleChecklistLine(
  card: BoardItem,
  text: string,
  checked: boolean,
  now = new Date().toISOString(),
): BoardItem {
  const lines = card.content.split('\n');
  const clicked = lines.findIndex((line) => {
    const [box, mark] = line.match(/^\s*[-*]\s+\[([ xX])\]/) ?? [];
    return box && (mark !== ' ') === checked && line.slice(box.length).trim() === text.trim();
  });
  if (clicked < 0) return card;
  const content = lines
    .map((line, place) =>
      place === clicked ? line.replace(/\[.\]/, checked ? '[ ]' : '[x]') : line,
    )
    .join('\n');
  return { ...card, content, updatedAt: now };
}
