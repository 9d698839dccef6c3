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

/** Reads a text that is one address and nothing else. */
export function parseVideoLink(text: unknown): VideoLink | null {
  const url = parseUrl(text);
  if (!url) return parseBrokenAddress(text);
  if (isOnDomain(url, YOUTUBE_SHORT_DOMAIN)) return youtube(trimSlashes(url.pathname));
  if (isOnDomain(url, YOUTUBE_DOMAIN)) {
    const [folder, ...path] = trimSlashes(url.pathname).split('/');
    // A channel's name may well be as long as a video's id.
    const isChannel = folder === 'c' || folder === 'user';
    return youtube(url.searchParams.get('v') || (isChannel ? '' : (path.at(-1) ?? folder)));
  }
  return isOnDomain(url, BILIBILI_DOMAIN) ? bilibili(url.pathname) : null;
}

/** Says nothing of its video until it is followed. */
export function isVideoShortLink(value: unknown): boolean {
  const url = parseWebUrl(value);
  return (
    url?.host === BILIBILI_SHORT_HOST &&
    !url.username &&
    !url.password &&
    /^\/[a-zA-Z\d]+\/?$/.test(url.pathname)
  );
}

/** The page of a video, at its part and moment, and without what tells who shared it. */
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

/** `instanceId` lets the desktop application tell the frames of two players apart. */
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
  // Two kinds of lists have names that are as long as an id.
  return id && /^(?!videoseries|live_stream)[\w-]{11}$/.test(id) ? { type: 'youtube', id } : null;
}

function bilibili(path: string): VideoLink | null {
  const id = path.match(/\/video\/(BV[a-zA-Z\d]+|av\d+)/)?.[1];
  return id ? { type: 'bilibili', id } : null;
}

/** An address may have been damaged on its way, and still name its video. */
function parseBrokenAddress(text: unknown): VideoLink | null {
  if (typeof text !== 'string' || !/^\s*[a-z][a-z\d+.-]*:\/\/./i.test(text)) return null;
  // Real addresses are short, and the search takes far too long on long texts.
  const address = text.slice(0, 2000);
  const id = address.match(
    /(?<![\w-])(?:youtube\.com\/(?:[^/]+\/.+\/|(?:v|e|embed)\/|.*[?&]v=)|youtu\.be\/)([^"&?/\s]{11})/,
  )?.[1];
  return youtube(id) ?? bilibili(address.match(/(?<![\w-])bilibili\.com(\/video\/.*)/)?.[1] ?? '');
}

function trimSlashes(path: string): string {
  return path.replace(/^\/|\/$/g, '');
}
