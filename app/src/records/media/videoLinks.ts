import type { VideoLink } from '../card/linkMetadata';
import {
  BILIBILI_API_ORIGIN,
  BILIBILI_DOMAIN,
  BILIBILI_PLAYER_ORIGIN,
  BILIBILI_SHORT_HOST,
  isOnDomain,
  parseUrl,
  parseWebUrl,
  YOUTUBE_DOMAIN,
  YOUTUBE_IMAGE_ORIGIN,
  YOUTUBE_ORIGIN,
  YOUTUBE_SHORT_DOMAIN,
} from './mediaHosts';

/** Reads a text that consists only of the address of a video. */
export function parseVideoLink(text: unknown): VideoLink | null {
  const url = parseUrl(text);
  if (!url) return parseBrokenAddress(text);
  if (isOnDomain(url, YOUTUBE_SHORT_DOMAIN)) return youtube(trimSlashes(url.pathname));
  if (isOnDomain(url, YOUTUBE_DOMAIN)) {
    const [folder, ...path] = trimSlashes(url.pathname).split('/');
    // The name of a channel may have the length of a video's id.
    const isChannel = folder === 'c' || folder === 'user';
    return youtube(url.searchParams.get('v') || (isChannel ? '' : (path.at(-1) ?? folder)));
  }
  return isOnDomain(url, BILIBILI_DOMAIN) ? bilibili(url.pathname) : null;
}

/** Whether this is a short link, which doesn't contain the id of its video. */
export function isVideoShortLink(value: unknown): boolean {
  const url = parseWebUrl(value);
  return (
    url?.host === BILIBILI_SHORT_HOST &&
    !url.username &&
    !url.password &&
    /^\/[a-zA-Z\d]+\/?$/.test(url.pathname)
  );
}

/**
 * The page of a video with its part and start time, but without the parameters that say who shared it.
 */
export function getCanonicalVideoUrl(address: unknown): string | null {
  const url = parseWebUrl(address);
  const hosts = ['', 'www.', 'm.'].map((name) => name + BILIBILI_DOMAIN);
  if (!url || !hosts.includes(url.host) || url.username || url.password) return null;
  const id = url.pathname.match(/^\/video\/(BV[a-zA-Z\d]+|av\d+)\/?$/)?.[1];
  if (!id) return null;
  const page = new URL(buildVideoPageUrl({ type: 'bilibili', id }));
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

export function buildVideoPageUrl({ type, id }: VideoLink): string {
  return type === 'youtube'
    ? `${YOUTUBE_ORIGIN}/watch?v=${encodeURIComponent(id)}`
    : `https://www.${BILIBILI_DOMAIN}/video/${encodeURIComponent(id.replace(/^av/i, 'av'))}`;
}

export function buildVideoCoverUrl(youtubeId: string): string {
  return `${YOUTUBE_IMAGE_ORIGIN}/vi/${encodeURIComponent(youtubeId)}/hqdefault.jpg`;
}

export function buildVideoApiUrl(bilibiliId: unknown): string | null {
  if (typeof bilibiliId !== 'string') return null;
  const id = bilibiliId.trim();
  const query = id.replace(/^av(?=\d+$)/i, 'aid=').replace(/^BV(?=[a-zA-Z\d]+$)/, 'bvid=BV');
  return query === id ? null : `${BILIBILI_API_ORIGIN}/x/web-interface/view?${query}`;
}

/** By `instanceId`, the desktop application tells the frames of two players apart. */
export function buildVideoPlayerUrl(
  bilibiliId: string,
  startSeconds: number,
  autoplay: boolean,
  instanceId: string,
): string {
  const query = new URLSearchParams({
    page: '1',
    as_wide: '1',
    high_quality: '1',
    autoplay: autoplay ? '1' : '0',
    danmaku: '0',
    no_related: '1',
    tavrin_instance: instanceId,
  });
  if (startSeconds > 0) query.set('t', String(Math.floor(startSeconds)));
  if (bilibiliId.startsWith('BV')) query.set('bvid', bilibiliId);
  else query.set('aid', bilibiliId.replace('av', ''));
  return `${BILIBILI_PLAYER_ORIGIN}/player.html?${query}`;
}

function youtube(id: string | undefined): VideoLink | null {
  // These names of lists have the length of an id, too.
  return id && /^(?!videoseries|live_stream)[\w-]{11}$/.test(id) ? { type: 'youtube', id } : null;
}

function bilibili(path: string): VideoLink | null {
  const id = path.match(/\/video\/(BV[a-zA-Z\d]+|av\d+)/)?.[1];
  return id ? { type: 'bilibili', id } : null;
}

/** Finds the id of a video in an address that is damaged, for example by copying. */
function parseBrokenAddress(text: unknown): VideoLink | null {
  if (typeof text !== 'string' || !/^\s*[a-z][a-z\d+.-]*:\/\/./i.test(text)) return null;
  // Real addresses are short, and the search would be slow in long texts.
  const address = text.slice(0, 2000);
  const id = address.match(
    /(?<![\w-])(?:youtube\.com\/(?:[^/]+\/.+\/|(?:v|e|embed)\/|.*[?&]v=)|youtu\.be\/)([^"&?/\s]{11})/,
  )?.[1];
  return youtube(id) ?? bilibili(address.match(/(?<![\w-])bilibili\.com(\/video\/.*)/)?.[1] ?? '');
}

function trimSlashes(path: string): string {
  return path.replace(/^\/|\/$/g, '');
}
