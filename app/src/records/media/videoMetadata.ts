import { isRecord } from '../../utils/isRecord';
import { BILIBILI_DOMAIN, BILIBILI_IMAGE_DOMAIN, isOnDomain, parseUrl } from './mediaHosts';

/** The titles of cards until the real one is known. They are the same in every language. */
export const VIDEO_PLACEHOLDER_TITLE = 'Bilibili Video';
export const GLOBAL_VIDEO_PLACEHOLDER_TITLE = 'YouTube';

export type VideoMetadata = {
  title: string;
  /** The address of the cover. Null if the site has none. */
  icon: string | null;
  description?: string;
  domain: string;
};

/** Reads the video site's answer about a video. */
export function parseVideoApiResponse(
  answer: unknown,
  fallbackDescription = '',
): VideoMetadata | null {
  if (!isRecord(answer) || answer.error || answer.code !== 0 || !isRecord(answer.data)) return null;
  const { title, pic, desc } = answer.data;
  const cover = typeof pic === 'string' ? pic.replace(/^(?:http:)?\/\//i, 'https://') : null;
  return {
    title: (typeof title === 'string' && title.trim()) || VIDEO_PLACEHOLDER_TITLE,
    icon: isVideoCoverUrl(cover) ? cover : null,
    ...(typeof desc === 'string' && { description: desc || fallbackDescription }),
    domain: BILIBILI_DOMAIN,
  };
}

/** Whether the title and the cover are known, so that they needn't be requested again. */
export function hasResolvedVideoMetadata(
  metadata: { title?: unknown; icon?: unknown } | null | undefined,
): boolean {
  const title = typeof metadata?.title === 'string' ? metadata.title.trim() : '';
  return title !== '' && title !== VIDEO_PLACEHOLDER_TITLE && isVideoCoverUrl(metadata?.icon);
}

export function isVideoCoverUrl(value: unknown): value is string {
  if (typeof value !== 'string' || !value || isPlaceholderVideoCover(value)) return false;
  const url = parseUrl(value.replace(/^\/\//, 'https://'));
  return url
    ? isOnDomain(url, BILIBILI_IMAGE_DOMAIN) && url.pathname.includes(COVERS)
    : value.includes(BILIBILI_IMAGE_DOMAIN + COVERS);
}

/** Whether this is the picture that the site shows for videos without a cover. */
export function isPlaceholderVideoCover(value: unknown): boolean {
  const empty = `${BILIBILI_IMAGE_DOMAIN}${COVERS}transparent.png`;
  return typeof value === 'string' && value.toLowerCase().includes(empty);
}

const COVERS = '/bfs/archive/';
