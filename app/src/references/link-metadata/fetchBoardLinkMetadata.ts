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

/** The first that knows a link is asked. Whatever needs a way of its own comes before all other pages. */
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

/** What is behind a link, from memory where that will do. Null when nobody could say, or was to. */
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
  // A refusal says nothing of the link.
  if (found.title && found.failureReason !== 'rate_limit') cacheLinkMetadata(address, found);
  return found;
}

/**
 * Follows a short link to a video first, and fails where that leads nowhere. The card then gets the page's
 * own address, which will still work when the short one is gone.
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

/** Cards with the same link share one request. */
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

/** Asks anew, after a request that is underway: its older answer must not come last. */
export async function refreshLinkMetadata(address: string): Promise<LinkMetadata | null> {
  await underway.get(getCanonicalMetadataKey(address))?.catch(() => null);
  return fetchResolvedLinkMetadata(address, null, true);
}
