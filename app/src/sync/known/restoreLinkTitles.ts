import { type BoardItem, cardsById } from '../../records/card/boardItem';
import { readLinkMetadata } from '../../records/card/linkMetadata';
import { isRecord } from '../../utils/isRecord';
import { toTime } from '../../utils/toTime';

/**
 * Gives the cloud's cards the titles that only this device knows. Their new time, without a new stamp,
 * tells other devices that they may take the title, but no older edit with it.
 */
export function restoreLinkTitles(
  merged: readonly BoardItem[],
  local: readonly BoardItem[],
  remote: readonly BoardItem[],
  cache: unknown = {},
  now = Date.now(),
): readonly BoardItem[] {
  const ours = cardsById(local);
  const theirs = cardsById(remote);
  const restored = merged.map((card) => {
    const their = theirs.get(String(card.id));
    if (!their || getSyncedItemTitle(their)) return card;
    const our = ours.get(String(card.id));
    const known = [card.metadata, our?.content === card.content ? our.metadata : null];
    const metadata = known.find(hasTitle) ?? readCachedLinkMetadata(cache, findLink(card));
    if (!hasTitle(metadata)) return card;
    const time = Math.max(now, toTime(card.updatedAt) + 1, toTime(their.updatedAt) + 1);
    const updatedAt = new Date(time).toISOString();
    return { ...card, metadata: { ...card.metadata, ...metadata }, updatedAt };
  });
  return restored.some((card, index) => card !== merged[index]) ? restored : merged;
}

/** Whether this device could name a card that has no title in the cloud. */
export function knowsLinkTitle(card: BoardItem, cache: unknown): boolean {
  return hasTitle(card.metadata) || hasTitle(readCachedLinkMetadata(cache, findLink(card)));
}

function getSyncedItemTitle({ title, metadata, ...card }: BoardItem): string {
  const { linkMetadata } = card as { linkMetadata?: { title?: unknown } | null };
  return [title, metadata?.title, linkMetadata?.title].find(isFilled) ?? '';
}

const findLink = ({ content }: BoardItem) => /https?:\/\/\S+/i.exec(content)?.[0] ?? '';

/** Returns what is known of a link, without the fields of a single card, or undefined after a failed attempt. */
function readCachedLinkMetadata(cache: unknown, url: string): Record<string, unknown> | undefined {
  const known = isRecord(cache) && Object.hasOwn(cache, url) && readLinkMetadata(cache[url]);
  if (!known || known.isFetched === false || known.failureReason) return undefined;
  const { titleEdited, lastFetchAttemptAt, ...metadata } = known;
  return metadata;
}

const hasTitle = (metadata: unknown): metadata is { title: string } =>
  isRecord(metadata) && isFilled(metadata.title);

const isFilled = (text: unknown): text is string => typeof text === 'string' && text.trim() !== '';
