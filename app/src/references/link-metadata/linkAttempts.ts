import type { LinkFailure, LinkMetadata } from '../../records/card/linkMetadata';
import { getWebUrl } from '../../services/getWebUrl';
import { isRecord } from '../../utils/isRecord';
import { getFailureReason } from './failureReason';
import { getJsonWithTimeout, type TimedRequest } from './getJsonWithTimeout';
import { PAGE_SERVICE, VIDEO_SERVICE } from './outsideServices';

export type LinkRequest = {
  signal?: AbortSignal | null;
  fetchImpl?: typeof fetch;
  /** The user asked, so nothing that is remembered will do. */
  forceRefresh?: boolean;
};

export type Found = Pick<LinkMetadata, 'title' | 'description' | 'icon'>;

/** What one source said, or why it said nothing. */
export type Attempt = { found: Found | null; reason?: LinkFailure };

export type Ask = (address: string, request: LinkRequest) => Promise<Attempt>;

/** `isOwner` stands for a source whose missing page is the link's. */
export async function attempt(ask: () => Promise<Found | null>, isOwner = false): Promise<Attempt> {
  try {
    return { found: await ask() };
  } catch (error) {
    return { found: null, reason: isGone(error, isOwner) ? 'not_found' : getFailureReason(error) };
  }
}

export const askOwnService: Ask = (address, request) =>
  askPath('link-metadata', address, request, 8000);

/** Asks one of the services that stand beside the pages themselves. */
export function askPath(name: string, address: string, request: LinkRequest, timeoutMs: number) {
  const query = new URLSearchParams({ url: address });
  if (request.forceRefresh) query.set('refresh', '1');
  const from = getWebUrl(`/api/${name}?${query}`);
  return askFor(from, { ...request, timeoutMs }, ({ metadata }) =>
    isRecord(metadata) ? readFound(metadata.title, metadata.description, metadata.icon) : null,
  );
}

export const askVideoService: Ask = (address, request) => {
  const query = new URLSearchParams({ url: address });
  return askFor(`${VIDEO_SERVICE}?${query}`, { ...request, timeoutMs: 5000 }, (answer) =>
    readFound(answer.title, answer.author_name ?? '', answer.thumbnail_url),
  );
};

export const askPageService: Ask = (address, request) => askRenderedPage(address, request);

/** The service opens the page as a browser would, and reads the title where it is told to. */
export function askRenderedPage(address: string, request: LinkRequest, titleSelector?: string) {
  const query = new URLSearchParams({ url: address });
  if (titleSelector) {
    query.set('prerender', 'true');
    query.set('waitForSelector', titleSelector);
    query.set('data.jobTitle.selector', titleSelector);
    query.set('data.jobTitle.attr', 'text');
  }
  const timeoutMs = titleSelector ? 15_000 : 8000;
  return askFor(`${PAGE_SERVICE}?${query}`, { ...request, timeoutMs }, ({ status, data }) => {
    if (status !== 'success' || !isRecord(data)) return null;
    const image = [data.image, data.logo].find((image) => isRecord(image) && image.url);
    return readFound(data.jobTitle || data.title, data.description, Object(image).url);
  });
}

const askFor = (
  from: string,
  request: TimedRequest,
  read: (answer: Record<string, unknown>) => Found | null,
) =>
  attempt(async () => {
    const answer = await getJsonWithTimeout(from, { ...request, cache: 'no-store' });
    return isRecord(answer) ? read(answer) : null;
  });

/** Any server may lack a page, but only the own service says that a link leads nowhere. */
function isGone(error: unknown, isOwner: boolean): boolean {
  const { status, body } = Object(error) as { status?: unknown; body?: unknown };
  return (status === 404 || status === 410) && (isOwner || /"link_unavailable"/.test(String(body)));
}

/** Of what strangers answer, only texts get into a card, and only pictures as its icon. */
function readFound(title: unknown, description: unknown, icon: unknown): Found {
  const isPicture = typeof icon === 'string' && /^(?:https?:|data:image\/)/i.test(icon);
  return {
    ...(typeof title === 'string' && { title: toLine(title) }),
    ...(typeof description === 'string' && { description: toLine(description) }),
    ...(isPicture && icon.length <= LONGEST_ICON && { icon }),
  };
}

/** Cards and their memory share one small storage. */
const LONGEST_ICON = 20_000;
const LONGEST_LINE = 2000;

export const toLine = (text: string) =>
  text
    .slice(0, 2 * LONGEST_LINE)
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, LONGEST_LINE);
