import { type BoardItem, getItemThoughts } from './boardItem';
import { normalizeBulletText } from './bulletText';

/** The text of a card, for copying, previews and the search. */
export function getBoardItemText(item: BoardItem, withThoughts = true): string {
  if (item.type !== 'text') return item.content;
  const thoughts = withThoughts ? getItemThoughts(item).map(({ content }) => content) : [];
  return [...thoughts.filter((thought) => thought.trim()), normalizeBulletText(item.content)].join(
    '\n\n',
  );
}
