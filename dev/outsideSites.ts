import type { fetchPublic } from '../app/api/fetchPublic';
import { createHandler } from '../app/api/handler';
import {
  BILIBILI_API_ORIGIN,
  BILIBILI_DOMAIN,
  BILIBILI_IMAGE_DOMAIN,
  MUSIC_DOMAIN,
  MUSIC_SHORT_DOMAIN,
  YOUTUBE_IMAGE_ORIGIN,
  YOUTUBE_ORIGIN,
} from '../app/src/records/media/mediaHosts';

/** The last word of an address can choose one of these errors. */
const FAILURES: Record<string, number> = { gone: 404, busy: 429, late: 504 };

const COVER = `https://i0.${BILIBILI_IMAGE_DOMAIN}/bfs/archive/cover.jpg`;
const WORK = { name: 'Rain on the roof', ar: [{ name: 'The Gardeners' }], al: { picUrl: COVER } };

const SERVICES: Record<string, unknown> = {
  [BILIBILI_API_ORIGIN]: { code: 0, data: { title: 'How to repot a fern', pic: COVER, desc: '' } },
  [YOUTUBE_ORIGIN]: {
    title: 'How to repot a fern',
    author_name: 'The Gardeners',
    thumbnail_url: `${YOUTUBE_IMAGE_ORIGIN}/vi/fern/hqdefault.jpg`,
  },
  [`https://${MUSIC_DOMAIN}`]: { code: 200, songs: [WORK] },
};

/** Answers in place of all outside sites. The words of an address become the page's title. */
export const fetchStandIn: typeof fetchPublic = async (address, { mayFollow } = {}) => {
  const url = new URL(address);
  const words = decodeURI(url.pathname)
    .replace(/\.\w+$/, '')
    .split(/[^\p{L}\p{N}]+/u)
    .filter(Boolean);
  const service = SERVICES[url.origin];
  const page = `<title>${words.join(' ') || 'Welcome'} (${url.hostname})</title>
    <meta name="description" content="What the page says of itself">`;
  return {
    // For short links to music, the service follows the redirect itself.
    url: url.hostname === MUSIC_SHORT_DOMAIN ? new URL(`https://${MUSIC_DOMAIN}/song?id=5`) : url,
    status: FAILURES[words.at(-1) ?? ''] ?? 200,
    type: 'text/html',
    body: Buffer.from(service ? JSON.stringify(service) : page),
    // For other short links, the service only wants to know where they lead.
    ...(mayFollow && { target: new URL(`https://www.${BILIBILI_DOMAIN}/video/BV1fern`) }),
  };
};

export const handler = createHandler(fetchStandIn);
