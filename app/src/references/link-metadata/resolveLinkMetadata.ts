/*
 * Finds metadata for any address by trying general sources in order until one gives a useful
 * title, then merges the result into the previous record.
 */
import type { LinkMetadata } from '../../records/card/linkMetadata';
import { isUsefulLinkTitle } from '../../records/card/linkTitles';
import {
  isOnDomain,
  parseUrl,
  YOUTUBE_DOMAIN,
  YOUTUBE_SHORT_DOMAIN,
} from '../../records/media/mediaHosts';
import {
  askInTurn,
  fetchLinkMetadata,
  getPageService,
  getVideoService,
  type LinkRequest,
} from './linkAttempts';
import { applyLinkMetadata } from './mergeMetadata';

/**
 * Asks Tavrin's own service, then the public ones that the settings name. Null only for cancelled
 * requests.
 */
export async function resolveLinkMetadata(
  address: string,
  { previous = {}, ...request }: LinkRequest & { previous?: LinkMetadata } = {},
): Promise<LinkMetadata | null> {
  const url = parseUrl(address);
  const isVideo = url !== null && isOnDomain(url, YOUTUBE_DOMAIN, YOUTUBE_SHORT_DOMAIN);
  // The video service is listed only for YouTube addresses. For others its place holds false.
  const sources = [fetchLinkMetadata, isVideo && getVideoService(), getPageService()];
  const found = await askInTurn(sources, address, request, (found) =>
    isUsefulLinkTitle(found, address),
  );
  if (!found) return null;
  const { failureReason } = found;
  // The reason for a failure is added after the merge, so that callers can see it on the returned
  // record.
  return {
    ...applyLinkMetadata(previous, found, address),
    ...(failureReason && { failureReason }),
  };
}
