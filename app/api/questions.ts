import type { LinkMetadata } from '../src/records/card/linkMetadata';
import {
  BILIBILI_DOMAIN,
  MUSIC_DOMAIN,
  parseWebUrl,
  YOUTUBE_ORIGIN,
} from '../src/records/media/mediaHosts';
import { parseMusicLink } from '../src/records/media/musicLinks';
import { isNoteSiteUrl } from '../src/records/media/postLinks';
import {
  buildVideoApiUrl,
  buildVideoPageUrl,
  getCanonicalVideoUrl,
  isVideoShortLink,
  parseVideoLink,
} from '../src/records/media/videoLinks';
import { isRecord } from '../src/utils/isRecord';
import type { PublicAnswer, PublicRequest } from './fetchPublic';
import { readHtml, readPageMetadata } from './readPageMetadata';

/** What the service asks another site, and how it turns the answer into a text or data for JSON. */
export type Question = {
  address: string;
  request?: PublicRequest;
  read: (answer: PublicAnswer) => unknown;
};

/** Null for a path or a query that no page of Tavrin sends. */
export function findQuestion(path: string, query: URLSearchParams): Question | null {
  for (const [pattern, ask] of QUESTIONS) {
    const found = path.match(pattern);
    if (found) return ask(query, found[1] ?? '');
  }
  return null;
}

const QUESTIONS: [RegExp, (query: URLSearchParams, part: string) => Question | null][] = [
  [/^\/api\/link-metadata$/, (query) => askPage(query.get('url'))],
  [
    /^\/api\/xiaohongshu-metadata$/,
    (query) => (isNoteSiteUrl(query.get('url')) ? askPage(query.get('url')) : null),
  ],
  [/^\/api\/bilibili-proxy\/x\/web-interface\/view$/, askVideo],
  [/^\/api\/bilibili-resolve$/, (query) => followVideo(query.get('url'))],
  [
    /^\/api\/xiachufang-proxy\/recipe\/(\d+)$/,
    (_query, id) => ({ address: `https://m.xiachufang.com/recipe/${id}/`, read: readHtml }),
  ],
  [
    /^\/api\/netease-proxy(\/api\/(?:v6\/playlist|album\/v3|song)\/detail|\/api\/djradio\/v2\/get)$/,
    askMusic,
  ],
];

function askPage(link: string | null): Question | null {
  const url = parseWebUrl(link);
  if (!url) return null;
  url.hash = '';
  const video = parseVideoLink(url);
  // The pages of this video site first ask for cookies, so its interface for embedding is asked instead.
  return video?.type === 'youtube'
    ? askVideoSite(buildVideoPageUrl(video))
    : { address: url.href, read: (answer) => ({ metadata: readFoundPage(answer, url.href) }) };
}

/** The start of a page is enough when it holds the title. */
function readFoundPage(answer: PublicAnswer, asked: string): LinkMetadata {
  const metadata = readPageMetadata(answer, asked);
  if (!metadata.title && answer.fault) throw answer.fault;
  // A short link to music names its song only in the address that it leads to.
  const music = parseMusicLink(answer.url.href);
  return {
    ...metadata,
    // The page itself gave this title, so it counts even if it only repeats the address.
    ...(metadata.title && { titleSource: 'page' }),
    ...(music?.id && { netEaseInfo: music }),
  };
}

function askVideoSite(page: string): Question {
  const query = new URLSearchParams({ url: page, format: 'json' });
  return {
    address: `${YOUTUBE_ORIGIN}/oembed?${query}`,
    read: (answer) => {
      const { title, author_name: description, thumbnail_url: icon } = readJson(answer);
      return { metadata: { title, description, icon } };
    },
  };
}

function askVideo(query: URLSearchParams): Question | null {
  const address = buildVideoApiUrl(query.get('bvid') ?? `av${query.get('aid')}`);
  return address
    ? { address, request: fromPageOf(`www.${BILIBILI_DOMAIN}`), read: readJson }
    : null;
}

/** A short link may redirect to other short links and then to a video, but to no other place. */
function followVideo(link: string | null): Question | null {
  if (!link || !isVideoShortLink(link)) return null;
  return {
    address: link,
    request: {
      ...fromPageOf(`www.${BILIBILI_DOMAIN}`),
      isEncrypted: true,
      maxRedirects: 2,
      mayFollow: (target) => isVideoShortLink(target.href),
    },
    read: ({ target }) => {
      const resolvedUrl = target && getCanonicalVideoUrl(target.href);
      if (!resolvedUrl) throw new Error('unsupported_short_target');
      return { resolvedUrl };
    },
  };
}

function askMusic(query: URLSearchParams, path: string): Question | null {
  const id = query.get('id') ?? '';
  if (!/^\d+$/.test(id)) return null;
  // Without `n=0` a playlist brings all its songs, and a song is only found by a list of ids.
  const rest = { '/api/v6/playlist/detail': '&n=0', '/api/song/detail': `&ids=[${id}]` }[path];
  return {
    address: `https://${MUSIC_DOMAIN}${path}?id=${id}${rest ?? ''}`,
    request: fromPageOf(MUSIC_DOMAIN),
    read: (answer) => {
      const { songs, ...said } = readJson(answer);
      return Array.isArray(songs)
        ? { ...said, songs: songs.filter(isRecord).map(nameParts) }
        : said;
    },
  };
}

/** The music service has two names for a song's artists and album. Pages know the shorter ones. */
const nameParts = (song: Record<string, unknown>) => ({
  ...song,
  ar: song.ar ?? song.artists,
  al: song.al ?? song.album,
});

/** Some services answer only requests that seem to come from their own pages. */
const fromPageOf = (host: string): PublicRequest => ({
  headers: { referer: `https://${host}/` },
  timeoutMs: 5000,
});

function readJson({ body, fault }: PublicAnswer): Record<string, unknown> {
  if (fault) throw fault;
  const said: unknown = JSON.parse(new TextDecoder().decode(body));
  if (isRecord(said)) return said;
  throw new Error('no_answer');
}
