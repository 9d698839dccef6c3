import type { LinkFailure, LinkMetadata } from '../../records/card/linkMetadata';
import {
  isOnDomain,
  parseUrl,
  YOUTUBE_DOMAIN,
  YOUTUBE_SHORT_DOMAIN,
} from '../../records/media/mediaHosts';
import { getCommonFailureReason } from './failureReason';
import { askOwnService, askPageService, askVideoService, type LinkRequest } from './linkAttempts';
import { isUsefulLinkTitle } from './linkTitles';
import { applyLinkMetadata } from './mergeMetadata';

/** Asks the own service, then public ones. Null only for a request that was cancelled. */
export async function resolveLinkMetadata(
  address: string,
  { previous = {}, ...request }: LinkRequest & { previous?: LinkMetadata } = {},
): Promise<LinkMetadata | null> {
  const reasons: (LinkFailure | undefined)[] = [];
  const url = parseUrl(address);
  const isVideo = url && isOnDomain(url, YOUTUBE_DOMAIN, YOUTUBE_SHORT_DOMAIN);
  for (const ask of [askOwnService, ...(isVideo ? [askVideoService] : []), askPageService]) {
    const { found, reason } = await ask(address, request);
    if (request.signal?.aborted) return null;
    if (reason === 'not_found') {
      return { ...applyLinkMetadata(previous, null, address), failureReason: reason };
    }
    if (isUsefulLinkTitle(found, address)) return applyLinkMetadata(previous, found, address);
    reasons.push(reason);
  }
  const failureReason = getCommonFailureReason(reasons);
  return { ...applyLinkMetadata(previous, null, address), ...(failureReason && { failureReason }) };
}
