import type { LinkFailure, LinkMetadata } from '../../records/card/linkMetadata';
import {
  isOnDomain,
  parseUrl,
  YOUTUBE_DOMAIN,
  YOUTUBE_SHORT_DOMAIN,
} from '../../records/media/mediaHosts';
import { getWebUrl } from '../../services/getWebUrl';
import { isRecord } from '../../utils/isRecord';
import { getCommonFailureReason, getFailureReason } from './failureReason';
import { getJsonWithTimeout } from './getJsonWithTimeout';
import { isUsefulLinkTitle } from './linkTitles';
import { applyLinkMetadata } from './mergeMetadata';
import { PAGE_SERVICE, VIDEO_SERVICE } from './outsideServices';

export type LinkRequest = {
  signal?: AbortSignal | null;
  fetchImpl?: typeof fetch;
  /** The user asked, so nothing that is remembered will do. */
  forceRefresh?: boolean;
};

type Found = LinkMetadata | null;
type Attempt = { found: Found; reason?: LinkFailure };

/** Asks the own service, then public ones. Null only for a request that was cancelled. */
export async function resolveLinkMetadata(
  address: string,
  { previous = {}, ...request }: LinkRequest & { previous?: LinkMetadata } = {},
): Promise<LinkMetadata | null> {
  const reasons: (LinkFailure | undefined)[] = [];
  const url = parseUrl(address);
  const isVideo = url && isOnDomain(url, YOUTUBE_DOMAIN, YOUTUBE_SHORT_DOMAIN);
  const sources = [askOwnService, ...(isVideo ? [askVideoService] : []), askPageService];
  for (const ask of sources) {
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

/** What the own service knows of a page; a failure says only why, and null says nothing. */
export async function fetchLinkMetadata(
  address: string,
  request: LinkRequest = {},
): Promise<LinkMetadata | null> {
  const { found, reason } = await askOwnService(address, request);
  if (request.signal?.aborted) return null;
  return reason ? { isFetched: false, failureReason: reason } : found;
}

async function askOwnService(address: string, request: LinkRequest): Promise<Attempt> {
  const query = new URLSearchParams({ url: address });
  if (request.forceRefresh) query.set('refresh', '1');
  return ask(getWebUrl(`/api/link-metadata?${query}`), 8000, request, ({ metadata }) =>
    isRecord(metadata) ? readFound(metadata.title, metadata.description, metadata.icon) : null,
  );
}

async function askVideoService(address: string, request: LinkRequest): Promise<Attempt> {
  const query = new URLSearchParams({ url: address });
  return ask(`${VIDEO_SERVICE}?${query}`, 5000, request, (answer) =>
    readFound(answer.title, answer.author_name ?? '', answer.thumbnail_url),
  );
}

async function askPageService(address: string, request: LinkRequest): Promise<Attempt> {
  const query = new URLSearchParams({ url: address });
  return ask(`${PAGE_SERVICE}?${query}`, 8000, request, ({ status, data }) => {
    if (status !== 'success' || !isRecord(data)) return null;
    const image = [data.image, data.logo].find((image) => isRecord(image) && image.url);
    return readFound(data.title, data.description, isRecord(image) && image.url);
  });
}

async function ask(
  from: string,
  timeoutMs: number,
  { signal, fetchImpl }: LinkRequest,
  read: (answer: Record<string, unknown>) => Found,
): Promise<Attempt> {
  try {
    const options = { timeoutMs, signal, fetchImpl, cache: 'no-store' } as const;
    const answer = await getJsonWithTimeout(from, options);
    return { found: isRecord(answer) ? read(answer) : null };
  } catch (error) {
    return { found: null, reason: isGone(error) ? 'not_found' : getFailureReason(error) };
  }
}

/** Any server may lack a page, but only the own service says that the link leads nowhere. */
function isGone(error: unknown): boolean {
  const { status, body } = Object(error) as { status?: unknown; body?: unknown };
  return (status === 404 || status === 410) && /"link_unavailable"/.test(String(body));
}

/** Of what strangers answer, only texts get into a card, and only pictures as its icon. */
function readFound(title: unknown, description: unknown, icon: unknown): Found {
  return {
    ...(typeof title === 'string' && { title }),
    ...(typeof description === 'string' && { description }),
    ...(typeof icon === 'string' && /^(?:https?:|data:image\/)/i.test(icon) && { icon }),
  };
}
