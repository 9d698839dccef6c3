import { getDesktopBridge } from '../../bridge/pageHost';
import { type LinkMetadata, readLinkMetadata } from '../../records/card/linkMetadata';
import { parseUrl, parseWebUrl } from '../../records/media/mediaHosts';
import { isVideoShortLink } from '../../records/media/videoLinks';
import { applicationLinks } from './applicationLinks';
import { jobs } from './jobSite';
import type { LinkSource } from './linkSource';
import { shouldFetchLinkMetadata } from './mergeMetadata';
import { cacheLinkMetadata, getCachedLinkMetadata, getCanonicalMetadataKey } from './metadataCache';
import { music } from './musicSource';
import { notes } from './noteSite';
import { getPlaceholderLinkMetadata } from './placeholderMetadata';
import { recipes } from './recipeSite';
import { resolveLinkMetadata } from './resolveLinkMetadata';
import { resolveShortVideoLink } from './resolveShortVideoLink';
import { globalVideos, videos } from './videoSources';

const anyPage: LinkSource = {
  knows: (url) => parseWebUrl(url) !== null,
  isStale: (metadata, address) => shouldFetchLinkMetadata(metadata, address),
  fetch: (address, request) => resolveLinkMetadata(address, request),
};

/**
 * The first source that knows a link is asked. Sources for certain sites come before the one for all
 * pages.
 */
const SOURCES: readonly LinkSource[] = [
  jobs,
  notes,
  recipes,
  videos,
  globalVideos,
  music,
  anyPage,
  applicationLinks,
];

/**
 * Finds out the title, picture and so on of a link, from the cache if that is recent enough. Null if no
 * source had an answer, or if the request was cancelled.
 */
export async function fetchBoardLinkMetadata(
  address: string,
  signal?: AbortSignal | null,
  forceRefresh = false,
): Promise<LinkMetadata | null> {
  const url = parseUrl(address);
  const source = url && SOURCES.find(({ knows }) => knows(url));
  if (!source) return null;
  const known = forceRefresh ? null : getCachedLinkMetadata(address);
  if (known && !source.isStale(known, address)) return known;

  const fetchHtml = getDesktopBridge()?.fetchHtmlContent;
  const request = { signal, forceRefresh, fetchHtml };
  const answer = await source.fetch(address, request).catch((error) => {
    console.error('Error fetching link metadata:', error);
    return getPlaceholderLinkMetadata(address);
  });
  const found = readLinkMetadata(answer);
  if (!found || signal?.aborted) return null;
  // A refusal or a lost connection says nothing about the page, so the result is not cached. Reloading a
  // window looks like a lost connection to its requests.
  const isAnswer = found.failureReason !== 'rate_limit' && found.failureReason !== 'network';
  if (found.title && isAnswer) cacheLinkMetadata(address, found);
  return found;
}

/**
 * Like `fetchBoardLinkMetadata`, but first replaces a short link to a video by the video's own address,
 * which the card then gets and which outlives the short one. Fails if the short link leads to no video.
 */
export async function fetchResolvedLinkMetadata(
  address: string,
  signal?: AbortSignal | null,
  forceRefresh = false,
): Promise<LinkMetadata | null> {
  if (!isVideoShortLink(address)) return fetchBoardLinkMetadata(address, signal, forceRefresh);
  const resolvedUrl = await resolveShortVideoLink(address, { signal });
  const found = await fetchBoardLinkMetadata(resolvedUrl, signal, forceRefresh);
  if (signal?.aborted) return null;
  return { isFetched: false, ...found, shortSourceUrl: address, resolvedUrl };
}

const underway = new Map<string, Promise<LinkMetadata | null>>();

/** Fetches the metadata of a link. Cards with the same link share one request. */
export function fetchLinkMetadataOnce(
  address: string,
  signal?: AbortSignal | null,
): Promise<LinkMetadata | null> {
  const key = getCanonicalMetadataKey(address);
  const known = underway.get(key);
  if (known) return known;
  const request = fetchResolvedLinkMetadata(address, signal).finally(() => underway.delete(key));
  underway.set(key, request);
  return request;
}

/**
 * Fetches the metadata again. A request that is already running is awaited first, since its older
 * answer must not arrive last.
 */
export async function refreshLinkMetadata(address: string): Promise<LinkMetadata | null> {
  await underway.get(getCanonicalMetadataKey(address))?.catch(() => null);
  return fetchResolvedLinkMetadata(address, null, true);
}
