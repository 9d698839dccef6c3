import { dropEndMarks } from '../../utils/urlUtils';
import type { MusicLink } from '../card/linkMetadata';
import { isOnDomain, MUSIC_DOMAIN, MUSIC_SHORT_DOMAIN, parseWebUrl } from './mediaHosts';

/** The icon of a card with music until its cover is known. */
export const MUSIC_SERVICE_FAVICON_URL = 'https://s1.music.126.net/style/favicon.ico';

/** A link that names its music. All do, except short links. */
export type MusicPiece = Extract<MusicLink, { id: string }>;

/** The first link to the music service in a text, even if it is written without `https://`. */
export function extractMusicUrl(text: unknown): string | null {
  if (typeof text !== 'string') return null;
  for (const { 0: run, index } of text.matchAll(MUSIC_LINK)) {
    const link = dropEndMarks(run, text.slice(0, index)).replace(
      /^(?!https?:)(?:\/\/)?/i,
      'https://',
    );
    const url = parseWebUrl(link);
    if (url && isOnDomain(url, MUSIC_DOMAIN, MUSIC_SHORT_DOMAIN)) return link;
  }
  return null;
}

export function parseMusicLink(text: unknown): MusicLink | null {
  const url = parseWebUrl(extractMusicUrl(text));
  if (!url) return null;
  if (isOnDomain(url, MUSIC_SHORT_DOMAIN)) return { id: null, type: 2, isShort: true };
  // Many links have a second path and query behind the "#", for example `/#/song?id=5`.
  const [route = '', query] = url.hash.slice(1).split('?');
  const routeParams = new URLSearchParams(query);
  const param = (name: string) => url.searchParams.get(name) || routeParams.get(name);
  const find = (part: RegExp) => url.pathname.match(part) ?? route.match(part) ?? [];

  const [, page, idInPath = ''] = param('id') ? find(PAGE) : find(PAGE_WITH_ID);
  const id = param('id') || idInPath;
  // If the id is part of the path, its type is, too, whatever the query says.
  const type = idInPath ? null : param('type');
  if (!/^\d+$/.test(id)) return null;
  return { id, type: type === null ? typeOf(page) : toType(type) };
}

/**
 * The address of the music, which is the same for all links to it. Links without an id are returned as
 * they are.
 */
export function normalizeMusicUrl(text: unknown): string | null {
  const link = parseMusicLink(text);
  return link?.id ? `https://${MUSIC_DOMAIN}/${pageOf(link)}` : extractMusicUrl(text);
}

/** The page that opens when the user presses the card. */
export function buildMusicPageUrl(piece: MusicPiece): string {
  return `https://${MUSIC_DOMAIN}/#/${pageOf(piece)}`;
}

/** The page that opens the music service's application on a phone. */
export function buildMobileMusicPageUrl(piece: MusicPiece): string {
  return buildMusicPageUrl(piece).replace('djradio', 'program');
}

export function buildMusicPlayerUrl(
  { id, type }: MusicPiece,
  autoplay: boolean,
  height: number,
): string {
  const query = new URLSearchParams({
    type: String(type),
    id,
    auto: autoplay ? '1' : '0',
    height: String(height),
  });
  return `https://${MUSIC_DOMAIN}/outchain/player?${query}`;
}

// Matches only at the start of a name. If the search could begin at each letter, a long run of letters
// would take seconds.
const MUSIC_LINK =
  /(?<![a-z\d.-])(?:https?:\/\/|\/\/)?(?:[a-z\d-]+\.)*(?:music\.163\.com|163cn\.tv)(?=[/:?#\s]|$)[^\s<>"'[\](){}，。；、！？（）【】]*/gi;

const PAGE = /\/(playlist|toplist|album|song|djradio|program)(?=[/?]|$)/;
const PAGE_WITH_ID = /\/(playlist|toplist|album|song|djradio|program)\/(\d+)/;

/** The names of the pages for the types 0 to 3. */
const PAGES = ['playlist', 'album', 'song', 'djradio'];

function typeOf(page = 'song'): number {
  return { toplist: 0, program: 3 }[page] ?? PAGES.indexOf(page);
}

function toType(written: string): number {
  const type = Number.parseInt(written, 10);
  return Number.isNaN(type) ? 2 : type;
}

function pageOf({ id, type }: MusicPiece): string {
  return `${PAGES[type] ?? 'song'}?id=${encodeURIComponent(id)}`;
}
