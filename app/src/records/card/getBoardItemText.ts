import { type BoardItem, getItemThoughts } from './boardItem';
import { normalizeBulletText } from './bulletText';

/** The text of a card, for copying, previews and the search. */
export function getBoardItemText(item: BoardItem, withThoughts = true): string {
  return item.type === 'text' ? getBoardItemWords(item, withThoughts) : item.content;
}

/** What is written on a card. On a picture, these are its thoughts alone. */
export function getBoardItemWords(item: BoardItem, withThoughts: boolean): string {
  const thoughts = withThoughts ? getItemThoughts(item).map(({ content }) => content) : [];
  const text = item.type === 'text' ? [normalizeBulletText(item.content)] : [];
  return [...thoughts.filter((thought) => thought.trim()), ...text].join('\n\n');
}
