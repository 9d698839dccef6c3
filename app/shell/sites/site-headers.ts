import {
  BILIBILI_DOMAIN,
  isOnDomain,
  MUSIC_DOMAIN,
  parseUrl,
  YOUTUBE_DOMAIN,
  YOUTUBE_ORIGIN,
} from '../../src/records/media/mediaHosts';
import type { Network } from '../runtime/desktopRuntime';

export const DESKTOP_USER_AGENT =
  'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/130.0.0.0 Safari/537.36';

export const MUSIC_PARENT_DOMAIN = '163.com';
const YOUTUBE_VIDEO_DOMAIN = 'googlevideo.com';

const EMPTY_BILIBILI_TOVIEW_RESPONSE = {
  code: 0,
  message: '0',
  ttl: 1,
  data: { count: 0, list: [] },
};

type RequestRules = Pick<Network, 'redirectRequests' | 'changeHeaders'>;
type Headers = Record<string, string | undefined>;

/** Makes sites believe that they show their players themselves. Otherwise, players on cards don't play. */
export function registerSessionInterceptors({ redirectRequests, changeHeaders }: RequestRules) {
  redirectRequests([`*://*.${BILIBILI_DOMAIN}/*history/toview*`], (address) =>
    shouldStubBilibiliToviewRequest(address)
      ? buildEmptyBilibiliToviewResponseUrl(address)
      : undefined,
  );
  changeHeaders([`*://*.${YOUTUBE_DOMAIN}/*`, `*://*.${YOUTUBE_VIDEO_DOMAIN}/*`], (headers) =>
    replaceHeaders(headers, {
      ...saysItComesFrom(YOUTUBE_ORIGIN),
      'User-Agent': DESKTOP_USER_AGENT,
      'Sec-CH-UA-Platform': undefined,
    }),
  );
  changeHeaders([`*://*.${MUSIC_PARENT_DOMAIN}/*`], (headers) =>
    replaceHeaders(headers, saysItComesFrom(`https://${MUSIC_DOMAIN}`)),
  );
}

export const saysItComesFrom = (origin: string) => ({ Referer: `${origin}/`, Origin: origin });

/**
 * Whether a player asks for the list that the user has on its site. Without an answer, the player
 * doesn't start.
 */
function shouldStubBilibiliToviewRequest(address: string): boolean {
  const url = parseUrl(address);
  return (
    url !== null &&
    isOnDomain(url, BILIBILI_DOMAIN) &&
    url.pathname.toLowerCase().includes('/history/toview')
  );
}

function buildEmptyBilibiliToviewResponseUrl(address: string): string {
  const query = parseUrl(address)?.searchParams;
  const callback = ['callback', 'jsonp', 'cb'].map((name) => query?.get(name)).find(Boolean) ?? '';
  const json = JSON.stringify(EMPTY_BILIBILI_TOVIEW_RESPONSE);
  // Only a name may become code. Any other text could be a script of its own.
  return /^[a-z_$][\w$]*(?:\.[a-z_$][\w$]*)*$/i.test(callback)
    ? `data:application/javascript;charset=utf-8,${encodeURIComponent(`${callback}(${json});`)}`
    : `data:application/json;charset=utf-8,${encodeURIComponent(json)}`;
}

/** Replaces headers by name, whatever their capitals, which differ between platforms. */
function replaceHeaders(headers: Headers, changes: Headers): Record<string, string> {
  const changed = Object.keys(changes).map((name) => name.toLowerCase());
  const kept = Object.entries(headers).filter(([name]) => !changed.includes(name.toLowerCase()));
  const all = [...kept, ...Object.entries(changes)];
  return Object.fromEntries(all.filter((header): header is [string, string] => Boolean(header[1])));
}
