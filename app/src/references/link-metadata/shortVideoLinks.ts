/*
 * Turns a short video link into the address of the video's page. The link is followed by the
 * desktop application if it can, otherwise by the app's own service, and either answer must pass
 * `getCanonicalVideoUrl` before it is returned.
 */
import { getDesktopBridge } from '../../bridge/pageHost';
import { BILIBILI_DOMAIN, parseWebUrl } from '../../records/media/mediaHosts';
import { buildVideoPageUrl, parseVideoLink } from '../../records/media/videoLinks';
import { isRecord } from '../../utils/isRecord';
import { getJsonWithTimeout } from './getJsonWithTimeout';

const SHORT_HOST = 'b23.tv';
const PATIENCE_MS = 6500;

/** A short link says nothing of its video until it is followed. */
export function isVideoShortLink(address: string): boolean {
  // `host` includes the port, so a link with an explicit unusual port is refused. The path must be
  // a single code of letters and digits.
  const url = parseWebUrl(address);
  return (
    url?.host === SHORT_HOST &&
    !url.username &&
    !url.password &&
    /^\/[a-zA-Z\d]+\/?$/.test(url.pathname)
  );
}

/** The page of the video, at its part and moment, and without what tells who shared it. */
export function getCanonicalVideoUrl(address: unknown): string | null {
  const url = parseWebUrl(address);
  const hosts = ['', 'www.', 'm.'].map((name) => name + BILIBILI_DOMAIN);
  const video = url && parseVideoLink(url);
  if (!video || !hosts.includes(url.host) || url.username || url.password) return null;
  const page = new URL(buildVideoPageUrl(video));
  // Values below these minimums say nothing, as a video starts at part 1 and second 0. "?p=1&t=30"
  // keeps only "t=30", and values that aren't plain digits are dropped.
  for (const [name, least] of [
    ['p', 2],
    ['t', 1],
    ['start_progress', 1],
  ] as const) {
    const value = url.searchParams.get(name) ?? '';
    if (/^\d+$/.test(value) && Number(value) >= least) page.searchParams.set(name, value);
  }
  return page.href;
}

/** Fails where the link leads to no video. */
export async function resolveShortVideoLink(
  address: string,
  signal?: AbortSignal | null,
): Promise<string> {
  const follow = getDesktopBridge()?.resolveBilibiliShortUrl;
  const target = follow ? await follow(address) : await askOwnService(address, signal);
  const page = getCanonicalVideoUrl(target);
  if (!page) throw new Error('invalid_video_target');
  return page;
}

async function askOwnService(address: string, signal?: AbortSignal | null): Promise<unknown> {
  const query = new URLSearchParams({ url: address });
  const request = { timeoutMs: PATIENCE_MS, signal };
  const answer = await getJsonWithTimeout(`/api/bilibili-resolve?${query}`, request);
  return isRecord(answer) && answer.resolvedUrl;
}
