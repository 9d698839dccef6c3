import { getDesktopBridge } from '../../bridge/pageHost';
import type { BoardItem } from '../../records/card/boardItem';
import type { LinkMetadata } from '../../records/card/linkMetadata';
import { getCanonicalVideoUrl, isVideoShortLink } from '../../records/media/videoLinks';
import { getWebUrl } from '../../services/getWebUrl';
import { inTime } from '../../utils/inTime';
import { isRecord } from '../../utils/isRecord';
import { getJsonWithTimeout } from './getJsonWithTimeout';

const PATIENCE_MS = 6500;

type ShortLinkRequest = {
  signal?: AbortSignal | null;
  /** Lets the desktop application follow the link, which a page can't do itself. */
  nativeResolve?: (address: string) => Promise<string>;
  fetchImpl?: typeof fetch;
};

/** Returns the address of the video to which a short link leads. Fails if there is none. */
export async function resolveShortVideoLink(
  address: string,
  {
    signal,
    nativeResolve = getDesktopBridge()?.resolveBilibiliShortUrl,
    fetchImpl,
  }: ShortLinkRequest = {},
): Promise<string> {
  const target = nativeResolve
    ? await inTime(() => nativeResolve(address), PATIENCE_MS, signal)
    : await askOwnService(address, { signal, fetchImpl });
  const page = getCanonicalVideoUrl(target);
  if (!page) throw new Error('invalid_video_target');
  return page;
}

async function askOwnService(address: string, request: ShortLinkRequest): Promise<unknown> {
  const from = getWebUrl(`/api/bilibili-resolve?${new URLSearchParams({ url: address })}`);
  try {
    const answer = await getJsonWithTimeout(from, { ...request, timeoutMs: PATIENCE_MS });
    return isRecord(answer) && answer.resolvedUrl;
  } catch (error) {
    const isRefused = 'status' in Object(error);
    throw isRefused ? new Error('short_link_resolution_failed', { cause: error }) : error;
  }
}

/**
 * Replaces the short link in a card by the video's own address, unless the card has changed meanwhile.
 */
export function replaceResolvedShortLink(
  item: BoardItem,
  expectedContent: string,
  shortUrl: string | undefined,
  resolvedUrl: string | undefined,
): BoardItem {
  if (item.content !== expectedContent) return item;
  const content = replaceShortLink(item.content, { shortSourceUrl: shortUrl, resolvedUrl });
  return content === item.content ? item : { ...item, content };
}

/** Replaces a short link in a text by the video's own address, if it was found and the link is still there. */
export function replaceShortLink(text: string, found: LinkMetadata | null | undefined): string {
  const { shortSourceUrl, resolvedUrl } = found ?? {};
  const page = getCanonicalVideoUrl(resolvedUrl);
  if (!page || !isVideoShortLink(shortSourceUrl)) return text;
  return text.replace(String(shortSourceUrl), () => page);
}
