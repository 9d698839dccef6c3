/*
 * Answers a page's requests to embedded outside services from local files, so players and posts
 * appear without the network. `isPlayedOutside` decides which requests are caught, and all others
 * go on as usual. A caught request gets the drawn cover, a replacement script or the common player
 * page, tried in that order.
 */
import { readFile } from 'node:fs/promises';
import type { BrowserContext } from 'playwright';
import {
  BILIBILI_IMAGE_DOMAIN,
  BILIBILI_PLAYER_ORIGIN,
  EMBED_SCRIPTS,
  FAVICON_SERVICE,
  MUSIC_DOMAIN,
  PODCAST_EMBED_ORIGIN,
  SPOTIFY_ORIGIN,
  THREADS_ORIGIN,
  YOUTUBE_IMAGE_ORIGIN,
  YOUTUBE_ORIGIN,
} from '../app/src/records/media/mediaHosts.ts';

const SCRIPTS: Record<string, string> = {
  [EMBED_SCRIPTS.youtube]: 'youtubeScript.js',
  [EMBED_SCRIPTS.social]: 'socialScript.js',
  [EMBED_SCRIPTS.threads]: 'threadsScript.js',
  [EMBED_SCRIPTS.reddit]: 'redditScript.js',
};

/**
 * For the last two, other addresses at the script's origin get the player page.
 */
const PLAYERS = [
  YOUTUBE_ORIGIN,
  BILIBILI_PLAYER_ORIGIN,
  `https://${MUSIC_DOMAIN}`,
  SPOTIFY_ORIGIN,
  PODCAST_EMBED_ORIGIN,
  THREADS_ORIGIN,
  new URL(EMBED_SCRIPTS.social).origin,
  new URL(EMBED_SCRIPTS.reddit).origin,
];

const PICTURES = [
  YOUTUBE_IMAGE_ORIGIN,
  `https://i0.${BILIBILI_IMAGE_DOMAIN}`,
  new URL(FAVICON_SERVICE).origin,
];

const COVER =
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 16 9"><path fill="#6d8b74" d="M0 0h16v9H0"/><path fill="#d9c58b" d="m0 9 5-6 3 3 3-4 5 7"/></svg>';

/** Whether `playOutside` answers this address. */
export function isPlayedOutside({ href, origin }: URL): boolean {
  // Scripts must match by their whole address, while for players and pictures the origin is
  // enough, whatever the path.
  return href in SCRIPTS || [...PLAYERS, ...PICTURES].includes(origin);
}

/** Answers requests for the players, posts and pictures of other sites in a browser's pages. */
export async function playOutside(profile: BrowserContext) {
  await profile.route(isPlayedOutside, async (route) => {
    const url = new URL(route.request().url());
    if (PICTURES.includes(url.origin)) {
      return route.fulfill({ contentType: 'image/svg+xml', body: COVER });
    }
    // The script is looked up by its whole address first, because its origin may also be among
    // `PLAYERS`. Otherwise a script tag would receive HTML.
    const script = SCRIPTS[url.href];
    const file = new URL(`players/${script ?? 'player.html'}`, import.meta.url);
    await route.fulfill({
      contentType: script ? 'text/javascript' : 'text/html',
      body: await readFile(file, 'utf8'),
    });
  });
}
