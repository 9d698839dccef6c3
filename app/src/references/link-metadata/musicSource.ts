/*
 * Gathers what is known of a piece of music in one `Work` object and turns that into a card's
 * record. The service's API is asked first, then the music page, then the general link sources,
 * and each later step runs only if the earlier ones left the title, or finally the cover, missing.
 * An address without an id is identified from its page, or else followed through
 * `fetchLinkMetadata`, after which the whole resolution starts again at the address found. Failed
 * API and proxy requests yield nothing instead of an error, so the record can still be built from
 * the brand and the service's favicon.
 */
import { getDesktopBridge } from '../../bridge/pageHost';
import type { LinkMetadata, MusicLink } from '../../records/card/linkMetadata';
import { isUsefulLinkTitle } from '../../records/card/linkTitles';
import {
  FAVICON_SERVICE,
  isOnDomain,
  MUSIC_BRAND,
  MUSIC_DOMAIN,
  MUSIC_LABEL,
  MUSIC_SHORT_DOMAIN,
  toPublicLink,
} from '../../records/media/mediaHosts';
import {
  buildMusicPageUrl,
  MUSIC_SERVICE_FAVICON_URL,
  normalizeMusicUrl,
  parseMusicLink,
} from '../../records/media/musicLinks';
import { getWebUrl } from '../../services/getWebUrl';
import { i18n } from '../../services/i18n';
import { settings } from '../../services/settings';
import { isRecord } from '../../utils/isRecord';
import { fetchWithTimeout, getJsonWithTimeout } from './getJsonWithTimeout';
import { fetchLinkMetadata, type LinkRequest } from './linkAttempts';
import type { LinkSource } from './linkSource';
import { fetchPage, parsePage } from './parsePage';
import { resolveLinkMetadata } from './resolveLinkMetadata';

export const music: LinkSource = {
  knows: (url) => isOnDomain(url, MUSIC_DOMAIN, MUSIC_SHORT_DOMAIN),
  // The service's favicon is no cover, so a record that had to fall back on it stays stale.
  isStale: ({ title, icon, numericType }) =>
    !isName(title) || !isCover(icon) || typeof numericType !== 'number',
  fetch: async (address, request) => (await resolveMusicMetadata(address, request))?.record ?? null,
};

/**
 * Fetches the metadata of a playlist, album, song or station. The service's name is removed from the
 * titles of its pages. Null only for cancelled requests.
 */
export async function resolveMusicMetadata(
  address: string,
  request: LinkRequest = {},
): Promise<{ record: LinkMetadata; canonicalUrl: string } | null> {
  const link = parseMusicLink(address);
  const canonicalUrl = normalizeMusicUrl(address) ?? address;
  let work: Work = {};
  if (link?.id) work = await askService(link, request);
  // Fields that the page provides win over those of the API. `readMusicPage` omits what it didn't
  // find, so the spread can't overwrite a known cover or artist with undefined.
  if (!isName(work.title)) work = { ...work, ...(await readMusicPage(canonicalUrl, request)) };
  // An id of null marks a music link that was recognised without an id, whereas undefined means
  // that the address was no music link at all. The restart requires a followed id.
  if (link?.id === null && !work.link) {
    const followed = (await fetchLinkMetadata(address, request))?.netEaseInfo;
    if (followed?.id) return resolveMusicMetadata(buildMusicPageUrl(followed), request);
  }
  // A missing cover alone is enough to get here. The general title then replaces even a good one
  // from the API, while artist and year are kept. An empty description becomes undefined, so that
  // the `??` below builds one from the details.
  if (!isName(work.title) || !isCover(work.icon)) {
    const found = await resolveLinkMetadata(canonicalUrl, request);
    const title = cleanMusicTitle(found?.title);
    if (found?.isFetched && isName(title)) {
      const { icon = work.icon, description } = found;
      work = { ...work, title, icon: toSecure(icon), description: description || undefined };
    }
  }
  // The steps above may end without a result when cancelled, so this check keeps a cancelled
  // request from returning a record made of fallbacks.
  if (request.signal?.aborted) return null;

  const { title = i18n.t('media.netease.brand'), artist, year, icon } = work;
  const piece = work.link ?? link;
  // Without a piece the index is -1, which finds nothing and gives 'music'. Type 1 gives 'album'.
  const kind = KINDS[piece?.type ?? -1] ?? 'music';
  const details = [i18n.t('media.netease.brand'), i18n.t(`media.type.${kind}`), artist, year];
  const record: LinkMetadata = {
    title,
    icon: icon ?? MUSIC_SERVICE_FAVICON_URL,
    description: work.description ?? details.filter(Boolean).join(' · '),
    domain: MUSIC_DOMAIN,
    ...(piece && { numericType: piece.type, netEaseInfo: piece }),
    ...(artist && { artist }),
    ...(year && { year }),
    lastFetchAttemptAt: Date.now(),
  };
  // Judged on the finished record, with fallbacks filled in, and not by whether a request
  // succeeded.
  record.isFetched = isUsefulLinkTitle(record, canonicalUrl);
  return { record, canonicalUrl };
}

/**
 * `link` is set only by the page and takes precedence over the one parsed from the address.
 * `description` comes only from the general sources.
 */
type Work = Pick<LinkMetadata, 'title' | 'icon' | 'artist' | 'year'> & {
  link?: MusicLink;
  description?: string;
};

/**
 * The position is the numeric type of a `MusicLink`, so the order must match that of `paths` in
 * `askService`.
 */
const KINDS = ['playlist', 'album', 'song', 'radio'] as const;
/**
 * The empty last alternative rejects an empty title. The anchors let through titles that merely
 * contain the brand.
 */
const NO_NAME = new RegExp(`^(?:${MUSIC_BRAND}|${MUSIC_DOMAIN}|)$`, 'i');

const isName = (title: unknown) => typeof title === 'string' && !NO_NAME.test(title);

const isCover = (icon: unknown) =>
  typeof icon === 'string' &&
  icon.startsWith('https:') &&
  icon !== MUSIC_SERVICE_FAVICON_URL &&
  !icon.startsWith(FAVICON_SERVICE);

const toSecure = (address: unknown) =>
  typeof address === 'string' ? address.replace(/^http:/, 'https:') : undefined;

/**
 * Expects a link with an id. The paths are ordered by type, and an unknown type is asked for as a
 * song. A successful response isn't enough, since the body carries its own `code`, which must be
 * 200.
 */
async function askService({ id, type }: MusicLink, request: LinkRequest): Promise<Work> {
  const paths = [
    `v6/playlist/detail?id=${id}&n=0`,
    `album/v3/detail?id=${id}`,
    `song/detail?id=${id}&ids=[${id}]`,
    `djradio/v2/get?id=${id}`,
  ];
  try {
    const answer = await getJsonWithTimeout(
      getWebUrl(`/api/netease-proxy/api/${paths[type] ?? paths[2]}`),
      {
        signal: request.signal,
        fetchImpl: request.fetchImpl,
        timeoutMs: 8000,
        headers: { Accept: 'application/json' },
      },
    );
    return isRecord(answer) && answer.code === 200 ? readWork(answer) : {};
  } catch (error) {
    if (!request.signal?.aborted) console.warn('Could not read about music:', error);
    return {};
  }
}

/** Each kind of music stands in another field of the answer. */
function readWork(answer: Record<string, unknown>): Work {
  const [song] = Array.isArray(answer.songs) ? answer.songs : [];
  const work = [song, answer.album, answer.playlist, answer.data].find(isRecord) ?? {};
  const cover = isRecord(work.al) ? work.al.picUrl : (work.picUrl ?? work.coverImgUrl);
  // A single maker is wrapped in a list, so that one and several are handled alike: two artists A
  // and B become "A / B". Makers without a name are shown by their nickname.
  const maker = [work.artist, work.creator, work.dj].find(isRecord);
  const makers = maker ? [maker] : [work.ar, work.artists].find(Array.isArray);
  const artist = makers?.map((one) => Object(one).name ?? Object(one).nickname).join(' / ');
  const published = typeof work.publishTime === 'number' && new Date(work.publishTime);
  return {
    ...(typeof work.name === 'string' && { title: work.name }),
    ...(toSecure(cover) && { icon: toSecure(cover) }),
    ...(artist && { artist }),
    ...(published && { year: String(published.getFullYear()) }),
  };
}

async function readMusicPage(address: string, request: LinkRequest): Promise<Work> {
  const fetchHtml = getDesktopBridge()?.fetchHtmlContent;
  const { signal } = request;
  // The desktop application's reader goes first. The proxies are tried if it is absent or returns
  // null.
  const html =
    (fetchHtml && (await fetchPage(fetchHtml, address, { signal, headers: BROWSER_HEADERS }))) ??
    (await fetchThroughProxies(address, request));
  if (!html) return {};
  const page = parsePage(html, address);
  const written = page.meta('og:title') ?? page.title;
  const description = page.meta('og:description', 'description') ?? '';
  const title = cleanMusicTitle(written);
  // A description with "由 X 演唱" gives X. Otherwise the artist is taken from the uncleaned title.
  const artist = description.match(/由\s*(.+?)\s*演唱/)?.[1] ?? splitNeteaseArtist(written);
  // The title is searched only if there is neither a release date nor a description. The first
  // match counts, so "2019-05-01" gives "2019".
  const dated = page.meta('music:release_date') ?? (description || written);
  const year = dated.match(/(?:19|20)\d\d/)?.[0];
  const icon = toSecure(page.picture());
  const link = parseMusicLink(page.meta('og:url') ?? page.link('link[rel=canonical]'));
  return {
    ...(isName(title) && { title }),
    ...(artist && { artist }),
    ...(year && { year }),
    ...(icon && { icon }),
    ...(link?.id && { link }),
  };
}

/** Other programs than browsers get an empty page from the service. */
const BROWSER_HEADERS = {
  'User-Agent':
    'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0 Safari/537.36',
  Accept: 'text/html,application/xhtml+xml,application/xml;q=0.9,*/*;q=0.8',
  'Accept-Language': 'zh-CN,zh;q=0.9,en;q=0.8',
  Referer: `https://${MUSIC_DOMAIN}/`,
};

async function fetchThroughProxies(
  address: string,
  { signal, fetchImpl }: LinkRequest,
): Promise<string | null> {
  const page = encodeURIComponent(toPublicLink(address) ?? '');
  // Each proxy has its own limit of 8 seconds, so the longest wait grows with the number of
  // proxies. A refusal or failure moves on to the next one.
  for (const proxy of settings.proxyUrls) {
    if (signal?.aborted) return null;
    try {
      const answer = await fetchWithTimeout(proxy + page, 8000, signal, { fetchImpl });
      if (answer.ok) return await answer.text();
    } catch {
      // The next proxy may answer.
    }
  }
  return null;
}

const LAST_LABEL = new RegExp(`\\s*[-|｜–—]\\s*${MUSIC_LABEL}\\s*$|\\s+${MUSIC_BRAND}\\s*$`, 'i');
const ONLY_LABEL = new RegExp(`^${MUSIC_LABEL}$`, 'i');

/** Removes the names of the service and of the kind of music from a title. */
function cleanMusicTitle(title = ''): string {
  const cleaned = title.trim().replace(LAST_LABEL, '');
  // Each pass removes one label from the end, until a pass changes nothing. "Name - label - label"
  // takes two passes to clean and a third to stop.
  return cleaned === title ? cleaned : cleanMusicTitle(cleaned);
}

/** Finds the artist in a page's title, where it follows the name of the music. */
export function splitNeteaseArtist(title: string): string | null {
  const split = (separator: RegExp) =>
    title.split(separator).filter((part) => part.trim() && !ONLY_LABEL.test(part.trim()));
  // A hyphen between spaces separates names. One without spaces is usually part of a name.
  const parts = split(/\s+-\s+|\s*[|｜–—]\s*/);
  // "Blue-Sky - Anna" splits at the spaced hyphen and gives "Anna". "Blue-Anna" stays whole at
  // first, so the looser split is used and also gives "Anna".
  const [, artist] = parts.length > 1 ? parts : split(/\s*[-|｜–—]\s*/);
  return artist?.trim() ?? null;
}
