import type { LinkMetadata } from '../../records/card/linkMetadata';
import { isUsefulLinkTitle } from '../../records/card/linkTitles';
import { getSiteName, parseUrl, parseWebUrl } from '../../records/media/mediaHosts';

/** The shortest time between two automatic attempts to read the same link. */
export const LINK_METADATA_RETRY_MS = 15 * 60_000;

/**
 * Adds the fetched metadata of a link to the known one. Without a useful title, the attempt counts as
 * failed.
 */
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

/** Whether the last attempt is long enough ago to try a failed link again without being asked. */
export function isLongAgo(metadata: LinkMetadata | null | undefined, now: number): boolean {
  const last = metadata?.lastFetchAttemptAt;
  return !Number.isFinite(last) || now - Number(last) >= LINK_METADATA_RETRY_MS;
}

/** Returns the previous object itself if the card would look the same. A failure changes nothing. */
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

/** Placeholder descriptions of cards whose video hasn't been read yet. */
const WAITING_TEXTS = ['Reading Bilibili video details...', '正在识别 B 站视频信息...'];

/**
 * Leaves out the fields about the last attempt, which a card doesn't show. Only whether one succeeded
 * counts.
 */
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
