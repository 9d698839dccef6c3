import { readMusicLink } from '../../records/card/linkFacts';
import type { LinkFailure, LinkMetadata } from '../../records/card/linkMetadata';
import { isPrivateHost, parseWebUrl, toPublicLink } from '../../records/media/mediaHosts';
import { getWebUrl } from '../../services/getWebUrl';
import { settings } from '../../services/settings';
import { isRecord } from '../../utils/isRecord';
import { getCommonFailureReason, getFailureReason } from './failureReason';
import { getJsonWithTimeout, type TimedRequest } from './getJsonWithTimeout';

export type LinkRequest = {
  signal?: AbortSignal | null;
  fetchImpl?: typeof fetch;
  /** Whether the user asked for the answer. Nothing is taken from a cache then. */
  forceRefresh?: boolean;
};

/**
 * Asks one source for the metadata of a page. The answer holds only a `failureReason` if the source has
 * none.
 */
export type Ask = (address: string, request: LinkRequest) => Promise<LinkMetadata | null>;

/**
 * Asks the sources in turn, until one returns a useful title or says that the page is gone. If all
 * failed for the same reason, the answer holds it. Null only for cancelled requests.
 */
export async function askInTurn(
  sources: readonly (Ask | false | undefined)[],
  address: string,
  request: LinkRequest,
  isUseful: (found: LinkMetadata) => boolean,
): Promise<LinkMetadata | null> {
  const reasons: (LinkFailure | undefined)[] = [];
  for (const ask of sources) {
    if (!ask) continue;
    const found = await ask(address, request);
    if (request.signal?.aborted) return null;
    if (found && (isUseful(found) || found.failureReason === 'not_found')) return found;
    reasons.push(found?.failureReason);
  }
  return toFailure(getCommonFailureReason(reasons)) ?? { isFetched: false };
}

/**
 * Turns a failure into metadata. `isOwner` is set for the site of the link itself: if it lacks the
 * page, the link is dead.
 */
export async function attempt(
  ask: () => Promise<LinkMetadata | null>,
  isOwner = false,
): Promise<LinkMetadata | null> {
  try {
    return await ask();
  } catch (error) {
    return toFailure(isGone(error, isOwner) ? 'not_found' : getFailureReason(error));
  }
}

/** Asks Tavrin's own web service for the metadata of a page. */
export const fetchLinkMetadata = (address: string, request: LinkRequest = {}) =>
  askPath('link-metadata', address, request);

export function askPath(name: string, address: string, request: LinkRequest & TimedRequest) {
  const query = { ...(request.forceRefresh && { refresh: '1' }) };
  return askAbout(address, getWebUrl(`/api/${name}`), query, request, ({ metadata }) => {
    if (!isRecord(metadata)) return null;
    const netEaseInfo = readMusicLink(metadata.netEaseInfo);
    return {
      ...readFound(metadata.title, metadata.description, metadata.icon),
      ...(metadata.titleSource === 'page' && { titleSource: 'page' }),
      ...(netEaseInfo && { netEaseInfo }),
    };
  });
}

/** The service that knows titles of videos, if the settings name one. */
export const getVideoService = (): Ask | undefined => {
  const { videoServiceUrl: service } = settings;
  return service
    ? (address, request) =>
        askAbout(address, service, {}, { ...request, timeoutMs: 5000 }, (answer) =>
          readFound(answer.title, answer.author_name ?? '', answer.thumbnail_url),
        )
    : undefined;
};

/**
 * The service that opens pages in a browser, if the settings name one. It can read the title from the
 * given selector.
 */
export function getPageService(timeoutMs = 8000, titleSelector?: string): Ask | undefined {
  const { pageServiceUrl: service } = settings;
  const query = titleSelector && {
    prerender: 'true',
    waitForSelector: titleSelector,
    'data.jobTitle.selector': titleSelector,
    'data.jobTitle.attr': 'text',
  };
  return service
    ? (address, request) =>
        askAbout(address, service, query || {}, { ...request, timeoutMs }, ({ status, data }) => {
          if (status !== 'success' || !isRecord(data)) return null;
          const image = [data.image, data.logo].find((image) => isRecord(image) && image.url);
          return readFound(data.jobTitle || data.title, data.description, Object(image).url);
        })
    : undefined;
}

/** Asks a service about a page, but never about one in the user's own network. */
async function askAbout(
  address: string,
  service: string,
  query: Record<string, string>,
  { timeoutMs = 8000, signal, fetchImpl }: TimedRequest,
  read: (answer: Record<string, unknown>) => LinkMetadata | null,
): Promise<LinkMetadata | null> {
  const url = toPublicLink(address);
  if (!url) return null;
  return attempt(async () => {
    const from = `${service}?${new URLSearchParams({ url, ...query })}`;
    const request = { timeoutMs, signal, fetchImpl, cache: 'no-store' } as const;
    const answer = await getJsonWithTimeout(from, request);
    return isRecord(answer) ? read(answer) : null;
  });
}

const toFailure = (failureReason?: LinkFailure): LinkMetadata | null =>
  failureReason ? { isFetched: false, failureReason } : null;

/**
 * Whether the link leads nowhere. A 404 says so only if it comes from the linked site itself, or if
 * Tavrin's own service names this reason.
 */
function isGone(error: unknown, isOwner: boolean): boolean {
  const { status, body } = Object(error) as { status?: unknown; body?: unknown };
  return (status === 404 || status === 410) && (isOwner || /"link_unavailable"/.test(String(body)));
}

/** Takes only texts, and only a picture as icon, out of an answer, since it comes from other sites. */
function readFound(title: unknown, description: unknown, icon: unknown): LinkMetadata {
  return {
    ...(typeof title === 'string' && { title: toLine(title) }),
    ...(typeof description === 'string' && { description: toLine(description) }),
    ...(isPicture(icon) && { icon }),
  };
}

/**
 * Whether a picture may be loaded. An address from another site must not lead into the user's own
 * network.
 */
export function isPicture(address: unknown): address is string {
  if (typeof address !== 'string') return false;
  const url = parseWebUrl(address);
  return url ? !isPrivateHost(url) : /^data:image\//i.test(address);
}

const LONGEST_LINE = 2000;

export const toLine = (text: string) =>
  text
    .slice(0, 2 * LONGEST_LINE)
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, LONGEST_LINE);
