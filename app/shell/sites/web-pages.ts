/*
 * Fetches JSON and HTML from other sites on behalf of pages. Both channels check the address,
 * choose headers that suit the site and go through `fetchPage`, which sets the rules for status
 * and size. Only JSON answers are remembered, by the exact text of their address. Whatever is
 * thrown on the way is turned by `explain` into an object with an `error`, so callers must look
 * for that field.
 */
import { randomInt } from 'node:crypto';
import { readHtml } from '../../api/readPageMetadata';
import {
  BILIBILI_API_ORIGIN,
  BILIBILI_DOMAIN,
  isOnDomain,
  MUSIC_DOMAIN,
  YOUTUBE_DOMAIN,
  YOUTUBE_ORIGIN,
} from '../../src/records/media/mediaHosts';
import type { Handlers } from '../channels/handle-requests';
import type { Clock, FetchPublic } from '../runtime/desktopRuntime';
import { DESKTOP_USER_AGENT, MUSIC_PARENT_DOMAIN, saysItComesFrom } from './site-headers';

const URL_INFO_CACHE_TTL_MS = 600_000;
const LONGEST_PAGE_MS = 30_000;
const MAX_BYTES = 10 * 1024 * 1024;

type Request = Parameters<FetchPublic>[1];

/** Reads other sites for pages, since a browser doesn't let them do it. */
export function createWebPages(fetchPublic: FetchPublic, { now }: Clock) {
  // Belongs to one call of `createWebPages`. An entry is removed only when it is asked for after
  // its time.
  const cache = new Map<string, { data: unknown; timestamp: number }>();

  async function fetchPage(url: string, request: Request) {
    const answer = await fetchPublic(url, { ...request, maxBytes: MAX_BYTES });
    // The status is checked before the fault, so a bad status is what gets reported if both apply.
    if (answer.status < 200 || answer.status > 299) {
      throw new Error(`HTTP error! status: ${answer.status}`);
    }
    if (answer.fault) throw answer.fault;
    // A body that just reaches the limit may have been cut there, so exactly 10,485,760 bytes are
    // refused as well.
    if (answer.body.length >= MAX_BYTES) throw new Error('too_large');
    return answer;
  }

  async function fetchJsonWithTimeout(
    url: string,
    { headers = {}, timeoutMs = 3500 }: Request = {},
  ): Promise<unknown> {
    const { body } = await fetchPage(url, { headers, timeoutMs });
    // Text that isn't JSON throws here and reaches the caller as an error.
    return JSON.parse(new TextDecoder().decode(body));
  }

  function getCachedUrlInfo(url: string): unknown {
    // An address without an entry gives null on either path below.
    const { data, timestamp } = cache.get(url) ?? { data: null, timestamp: 0 };
    if (now() - timestamp <= URL_INFO_CACHE_TTL_MS) return data;
    cache.delete(url);
    return null;
  }

  function setCachedUrlInfo(url: string, data: unknown) {
    // Some sites report an error within a successful answer, and that must not be kept for ten
    // minutes. `Object` lets the field be read from plain values too.
    if (url && data && !Object(data).error) cache.set(url, { data, timestamp: now() });
  }

  return {
    'fetch-url-info': async (_caller, address) => {
      try {
        // This comes before the cache, so a malformed address or another scheme ends here.
        const url = parseAddress(address);
        const cached = getCachedUrlInfo(address);
        if (cached) return cached;
        // The site's headers are spread last below, so they win over the general ones.
        const { timeoutMs, headers } = getSiteRequest(url);
        const data = await fetchJsonWithTimeout(address, {
          timeoutMs,
          headers: {
            Accept: 'application/json, text/plain, */*',
            'User-Agent': DESKTOP_USER_AGENT,
            ...headers,
          },
        });
        setCachedUrlInfo(address, data);
        return data;
      } catch (error) {
        return explain('fetch-url-info', error);
      }
    },
    'fetch-html-content': async (_caller, address, { headers = {}, method, body } = {}) => {
      try {
        // `Headers` ignores capitals in names. That way a caller's `user-agent` replaces the
        // default instead of being sent beside it.
        const own = new Headers({ ...PAGE_HEADERS, ...getPageHeaders(parseAddress(address)) });
        for (const [name, value] of Object.entries(headers)) own.set(name, value);
        // The `await` keeps a failed request within this `try`; without it, the rejection would
        // not be caught here.
        return readHtml(
          await fetchPage(address, {
            method,
            body,
            headers: Object.fromEntries(own),
            timeoutMs: LONGEST_PAGE_MS,
          }),
        );
      } catch (error) {
        return explain('fetch-html-content', error);
      }
    },
  } satisfies Partial<Handlers>;
}

const PAGE_HEADERS = {
  'User-Agent': DESKTOP_USER_AGENT,
  Accept:
    'text/html,application/xhtml+xml,application/xml;q=0.9,image/avif,image/webp,image/apng,*/*;q=0.8',
  'Accept-Language': 'zh-CN,zh;q=0.9,en;q=0.8',
  'Cache-Control': 'no-cache',
  Pragma: 'no-cache',
};

const REVIEW_DOMAIN = 'douban.com';

function parseAddress(address: string): URL {
  const url = new URL(address);
  if (!/^https?:$/.test(url.protocol)) throw new Error('disallowed_scheme');
  return url;
}

/** These sites answer only requests that seem to come from their own pages, and either quickly or never. */
function getSiteRequest(url: URL): { timeoutMs: number; headers?: Record<string, string> } {
  if (isOnDomain(url, new URL(BILIBILI_API_ORIGIN).hostname)) {
    return { timeoutMs: 2200, headers: saysItComesFrom(`https://www.${BILIBILI_DOMAIN}`) };
  }
  if (isOnDomain(url, YOUTUBE_DOMAIN)) {
    return { timeoutMs: 2500, headers: saysItComesFrom(YOUTUBE_ORIGIN) };
  }
  return { timeoutMs: 3500 };
}

function getPageHeaders(url: URL): Record<string, string> {
  if (isOnDomain(url, REVIEW_DOMAIN)) {
    // The id is made anew for each request, so nothing links one request to the next by it.
    return { Referer: `https://www.${REVIEW_DOMAIN}/`, Cookie: `bid=${createVisitorId()}` };
  }
  return isOnDomain(url, MUSIC_PARENT_DOMAIN) ? { Referer: `https://${MUSIC_DOMAIN}/` } : {};
}

const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/**
 * `randomInt` stays below the length it is given, so each of the 11 picks finds a letter or digit.
 */
const createVisitorId = (): string =>
  Array.from({ length: 11 }, () => LETTERS[randomInt(LETTERS.length)]).join('');

function explain(channel: string, error: unknown): { error: string } {
  const { name, message } = error as Error;
  // A page may ask for any address, so this refusal is not worth a line in the log.
  if (message !== 'disallowed_scheme') console.warn(`IPC ${channel} failed:`, error);
  // A timeout is recognised by its name, and callers get one fixed word for it whatever its
  // message says.
  return { error: name === 'TimeoutError' ? 'timeout' : message };
}
