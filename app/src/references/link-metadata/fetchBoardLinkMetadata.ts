import type { LinkMetadata } from '../../records/card/linkMetadata';
import { parseUrl, parseWebUrl } from '../../records/media/mediaHosts';
import { applicationLinks } from './applicationLinks';
import { brandedSites } from './brandedSites';
import type { LinkRequest } from './linkAttempts';
import type { LinkSource } from './linkSource';
import { shouldFetchLinkMetadata } from './mergeMetadata';
import { cacheLinkMetadata, getCachedLinkMetadata, getCanonicalMetadataKey } from './metadataCache';
import { music } from './musicSource';
import { getPlaceholderLinkMetadata } from './placeholderMetadata';
import { resolveLinkMetadata } from './resolveLinkMetadata';
import { isVideoShortLink, resolveShortVideoLink } from './shortVideoLinks';
import { globalVideos, videos } from './videoSources';

const anyPage: LinkSource = {
  knows: (url) => parseWebUrl(url) !== null,
  isStale: (metadata, address) => shouldFetchLinkMetadata(metadata, address),
  fetch: (address, request) => resolveLinkMetadata(address, request),
};

/** The first that knows a link is asked. Whatever needs a way of its own comes before all other pages. */
const SOURCES: readonly LinkSource[] = [
  videos,
  globalVideos,
  music,
  ...brandedSites,
  anyPage,
  applicationLinks,
];

/** What is behind a link, from memory where that will do. Null when nobody could say, or was to. */
export async function fetchBoardLinkMetadata(
  address: string,
  request: LinkRequest = {},
): Promise<LinkMetadata | null> {
  if (isVideoShortLink(address)) return followShortLink(address, request);
  const url = parseUrl(address);
  const source = url && SOURCES.find(({ knows }) => knows(url));
  if (!source) return null;
  const known = request.forceRefresh ? null : getCachedLinkMetadata(address);
  if (known && !source.isStale(known, address)) return known;

  const found = await source.fetch(address, request).catch((error) => {
    console.error('Error fetching link metadata:', error);
    return getPlaceholderLinkMetadata(address);
  });
  if (!found || request.signal?.aborted) return null;
  if (found.title) cacheLinkMetadata(address, found);
  return found;
}

/** The card then gets the page's own address, which will still work when the short one is gone. */
async function followShortLink(
  address: string,
  request: LinkRequest,
): Promise<LinkMetadata | null> {
  try {
    const resolvedUrl = await resolveShortVideoLink(address, request.signal);
    const found = await fetchBoardLinkMetadata(resolvedUrl, request);
    return { isFetched: false, ...found, shortSourceUrl: address, resolvedUrl };
  } catch (error) {
    if (!request.signal?.aborted) console.warn('Could not follow a short link:', error);
    return null;
  }
}

const underway = new Map<string, Promise<LinkMetadata | null>>();

/** Cards with the same link share one request. */
export function fetchLinkMetadataOnce(address: string): Promise<LinkMetadata | null> {
  const key = getCanonicalMetadataKey(address);
  const known = underway.get(key);
  if (known) return known;
  const request = fetchBoardLinkMetadata(address).finally(() => underway.delete(key));
  underway.set(key, request);
  return request;
}

/** Asks anew, after a request that is underway: its older answer must not come last. */
export async function refreshLinkMetadata(address: string): Promise<LinkMetadata | null> {
  await underway.get(getCanonicalMetadataKey(address));
  return fetchBoardLinkMetadata(address, { forceRefresh: true });
}
