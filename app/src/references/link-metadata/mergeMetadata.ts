import type { LinkMetadata } from '../../records/card/linkMetadata';
import { isUsefulLinkTitle } from '../../records/card/linkTitles';
import { getSiteName, parseUrl, parseWebUrl } from '../../records/media/mediaHosts';

/** The least time between two attempts at one link that nobody asked for. */
export const LINK_METADATA_RETRY_MS = 15 * 60_000;

/** What was found out about a link, over what was known. Without a useful title it counts for nothing. */
export function applyLinkMetadata(
  previous: LinkMetadata,
  fetched: LinkMetadata | null,
  address: string,
  now = Date.now(),
): LinkMetadata {
  const url = parseUrl(address);
  const domain = url ? getSiteName(url) : '';
  const isUseful = isUsefulLinkTitle(fetched, address);
  const isKnown = previous.titleEdited || (!isUseful && isUsefulLinkTitle(previous, address));
  return {
    ...previous,
    ...(isUseful && fetched),
    title: (isKnown ? previous.title : isUseful && fetched?.title) || domain,
    domain,
    ...(isUseful && { titleSource: 'page' }),
    isFetched: isUseful,
    lastFetchAttemptAt: now,
  };
}

export function shouldFetchLinkMetadata(
  metadata: LinkMetadata | null | undefined,
  address: string,
  now = Date.now(),
): boolean {
  if (!parseWebUrl(address) || metadata?.titleEdited) return false;
  if (metadata?.isFetched !== false && isUsefulLinkTitle(metadata, address)) return false;
  return isLongAgo(metadata, now);
}

/** Whether a failed link may be tried again that nobody asked for. */
export function isLongAgo(metadata: LinkMetadata | null | undefined, now: number): boolean {
  const last = metadata?.lastFetchAttemptAt;
  return !Number.isFinite(last) || now - Number(last) >= LINK_METADATA_RETRY_MS;
}

/** Answers the very same record when a card would look no different. A failure changes nothing. */
export function mergeLinkMetadataIfChanged(
  previous: LinkMetadata | null | undefined,
  fetched: LinkMetadata | null | undefined,
  address: string,
): LinkMetadata | null | undefined {
  if (!fetched || fetched.isFetched === false || fetched.failureReason) return previous;
  const merged = mergeLinkMetadata(previous ?? {}, fetched, address);
  return toComparable(previous ?? {}) === toComparable(merged) ? previous : merged;
}

export function mergeLinkMetadata(
  previous: LinkMetadata,
  { titleEdited, failureReason, ...found }: LinkMetadata,
  address: string,
): LinkMetadata {
  const { lastFetchAttemptAt, ...merged } = { ...previous, ...found };
  const isStillWaiting = !found.description && WAITING_TEXTS.includes(previous.description ?? '');
  return {
    ...merged,
    ...(isStillWaiting && { description: address }),
    ...(previous.titleEdited && { title: previous.title, titleEdited: true }),
  };
}

/** Older cards have one of these until their video is known. */
const WAITING_TEXTS = ['Reading Bilibili video details...', '正在识别 B 站视频信息...'];

/** How the last attempt went is nothing that a card shows, but for whether there was a good one. */
function toComparable({
  lastFetchAttemptAt,
  isFetched,
  titleSource,
  failureReason,
  bossResolverVersion,
  xiachufangResolverVersion,
  ...shown
}: LinkMetadata): string {
  return JSON.stringify([isFetched !== false, shown]);
}
