import type { BoardItem } from './boardItem';

/** The title of a card, which is the same on tabs, chips, previews and references. */
export function getBoardItemTitle(item: BoardItem | null | undefined, fallback = 'Board'): string {
  const text = item?.type === 'image' ? '' : item?.content;
  // Programs outside may have stored a number.
  const source = String(item?.title || item?.metadata?.title || item?.filename || text || fallback);
  const [line = ''] = source.match(/^.*\S.*$/m) ?? [];
  const title = line
    .replace(/^ {0,3}#{1,6}(?:\s+|$)/, '')
    .replace(/!?\[([^[\]]*)\]\((?:(?!\]\()[^)])*\)/g, '$1')
    .trim()
    .slice(0, 120);
  return title || fallback;
}
