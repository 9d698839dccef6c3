import type { LookupAddress } from 'node:dns';
import { lookup } from 'node:dns/promises';
import { once } from 'node:events';
import * as http from 'node:http';
import * as https from 'node:https';
import { pipeline, type Transform } from 'node:stream';
import { callbackify } from 'node:util';
import { createBrotliDecompress, createInflateRaw, createUnzip } from 'node:zlib';
import { parseWebUrl } from '../src/records/media/mediaHosts';
import { isProxyAddress, isPublicAddress, isPublicHost } from './publicAddress';

export type PublicRequest = {
  method?: string;
  /** `authorization` and `cookie` are left out when a redirect leads to another site. */
  headers?: Record<string, string>;
  body?: string;
  /** For the whole request: resolving names, following redirects and reading the page. */
  timeoutMs?: number;
  maxRedirects?: number;
  /** Asks over `https:` even when the address or a redirect says `http:`. */
  isEncrypted?: boolean;
  /** Also allows the special addresses with which a proxy on this machine answers for all names. */
  isProxied?: boolean;
  /** Reading stops after this many bytes. */
  maxBytes?: number;
  /** A redirect to a place that this refuses is returned as `target`. */
  mayFollow?: (target: URL) => boolean;
};

export type PublicAnswer = {
  /** The page's own address, after all redirects. */
  url: URL;
  status: number;
  type: string;
  /** The page, or only its start if it was too long or too late. */
  body: Uint8Array;
  /** The error that ended the page early. */
  fault?: unknown;
  /** Where the redirect leads that `mayFollow` refused. */
  target?: URL;
};

/** Resolves names and makes connections. Tests bring their own. */
export type Network = {
  resolve: (name: string) => Promise<LookupAddress[]>;
  agent?: http.Agent;
};

const MAX_PAUSE_MS = 3000;

/**
 * Asks a public web address on behalf of a page or a caller. Whatever the address, its name or its
 * redirects say, nothing on this machine or in its network is asked.
 */
export async function fetchPublic(
  address: string,
  {
    method = 'GET',
    headers = {},
    body,
    timeoutMs = 7000,
    maxRedirects = 5,
    isEncrypted = false,
    isProxied = false,
    maxBytes = 2_000_000,
    mayFollow = () => true,
  }: PublicRequest = {},
  network: Network = { resolve: (name) => lookup(name, { all: true }) },
): Promise<PublicAnswer> {
  const isAllowed = (found: string) =>
    isPublicAddress(found) || (isProxied && isProxyAddress(found));
  const signal = AbortSignal.timeout(timeoutMs);
  // Many sites redirect a new visitor in circles until their cookies come back.
  const cookies = new Map<string, string>();
  try {
    let url = toPublicUrl(address, isEncrypted);
    const { origin } = url;
    const {
      cookie: ownCookie = '',
      authorization,
      ...others
    } = Object.fromEntries(new Headers(headers));
    cookies.set(origin, ownCookie);
    let message: Message = { method, body };
    for (let redirects = 0; redirects <= maxRedirects; redirects++) {
      const cookie = cookies.get(url.origin);
      const asking = {
        ...BROWSER_HEADERS,
        ...others,
        ...(url.origin === origin && authorization && { authorization }),
        ...(cookie && { cookie }),
      };
      const answer = await ask(url, asking, message, signal, network, isAllowed);
      const { statusCode: status = 0, headers: said } = answer;
      const target = REDIRECTS.includes(status) ? readTarget(said.location, url) : undefined;
      if (!target || !mayFollow(target)) {
        const type = said['content-type'] ?? '';
        return { url, status, type, target, ...(await readBody(answer, signal, maxBytes)) };
      }
      answer.destroy();
      const given = said['set-cookie']?.map((cookie) => cookie.split(';', 1)[0]) ?? [];
      cookies.set(url.origin, [cookie, ...given].filter(Boolean).join('; '));
      // Only 307 and 308 ask for the same method and body again.
      if (status !== 307 && status !== 308) message = { method: 'GET' };
      url = toPublicUrl(target.href, isEncrypted);
    }
  } catch (error) {
    throw signal.aborted ? signal.reason : error;
  }
  throw new Error('too_many_redirects');
}

type Message = { method: string; body?: string };

const REDIRECTS = [301, 302, 303, 307, 308];

/** Many sites answer only what looks like a browser. */
const BROWSER_HEADERS = {
  'user-agent':
    'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0 Safari/537.36',
  accept: 'text/html,application/xhtml+xml,application/json;q=0.9,*/*;q=0.8',
  'accept-language': 'zh-CN,zh;q=0.9,en;q=0.8',
  'accept-encoding': 'gzip, deflate, br',
};

function toPublicUrl(address: string, isEncrypted: boolean): URL {
  const url = parseWebUrl(address);
  if (!url || !isPublicHost(url.hostname)) throw new Error('address_refused');
  if (isEncrypted) url.protocol = 'https:';
  url.username = url.password = url.hash = '';
  return url;
}

/** Servers write this header as UTF-8, but Node.js reads every byte as a letter of its own. */
function readTarget(location: string | undefined, from: URL): URL | undefined {
  return location ? new URL(Buffer.from(location, 'latin1').toString(), from) : undefined;
}

async function ask(
  url: URL,
  headers: Record<string, string>,
  { method, body }: Message,
  signal: AbortSignal,
  { resolve, agent }: Network,
  isAllowed: (address: string) => boolean,
): Promise<http.IncomingMessage> {
  // The connection goes to these checked addresses, so the name can't lead elsewhere after the check.
  const resolveAllowed = async (name: string, _options: object) => {
    const addresses = await resolve(name);
    const found = addresses.filter(({ address }) => isAllowed(address));
    if (found.length === 0) throw new Error('address_refused');
    return found;
  };
  const { request: open } = url.protocol === 'https:' ? https : http;
  const request = open(url, {
    method,
    headers,
    signal,
    // A connection that is kept open could be older than the check of its address.
    agent: agent ?? false,
    lookup: callbackify(resolveAllowed),
    maxHeaderSize: 65_536,
  });
  // The request may also fail while the answer is read. `readBody` reports that error.
  request.on('error', () => {});
  request.end(body);
  const [answer] = await once(request, 'response');
  return answer;
}

async function createDecoder(answer: http.IncomingMessage): Promise<Transform | null> {
  const packing = answer.headers['content-encoding']?.trim().toLowerCase() ?? '';
  if (packing === 'br') return createBrotliDecompress();
  if (/^(?:x-)?gzip$/.test(packing)) return createUnzip();
  if (packing !== 'deflate') return null;
  // Some servers leave out the header of `deflate`, whose first byte ends in the hex digit 8.
  await once(answer, 'readable');
  const start: Buffer | null = answer.read(1);
  if (start) answer.unshift(start);
  return start && (start[0] ?? 0) % 16 !== 8 ? createInflateRaw() : createUnzip();
}

async function readBody(
  answer: http.IncomingMessage,
  signal: AbortSignal,
  maxBytes: number,
): Promise<Pick<PublicAnswer, 'body' | 'fault'>> {
  const { 'content-type': type = 'text' } = answer.headers;
  const parts: Buffer[] = [];
  let size = 0;
  try {
    answer.setTimeout(MAX_PAUSE_MS, () => {
      answer.destroy(new DOMException('The page stands still', 'TimeoutError'));
    });
    const decoder = await createDecoder(answer);
    for await (const part of decoder ? pipeline(answer, decoder, () => {}) : answer) {
      parts.push(part);
      size += part.length;
      // Callers need only text: of pictures and films, one piece is read at most.
      if (size >= maxBytes || !/text|xml|json/.test(type)) break;
    }
    return { body: Buffer.concat(parts) };
  } catch (error) {
    return { body: Buffer.concat(parts), fault: signal.aborted ? signal.reason : error };
  }
}
