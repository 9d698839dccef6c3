import { parseUrl } from '../src/records/media/mediaHosts';
import { createLimit } from './createLimit';
import { createMemory } from './createMemory';
import { fetchPublic } from './fetchPublic';
import { isPublicHost } from './publicAddress';
import { findQuestion, type Question } from './questions';

/**
 * Reads other sites for the pages, as browsers do not let pages do that. The web server hands it
 * every request below `/api/`.
 */
export const handler = createHandler();

export function createHandler(fetchOutside: typeof fetchPublic = fetchPublic) {
  const remember = createMemory<Told>();
  const mayAsk = createLimit();

  return async (request: Request): Promise<Response> => {
    try {
      return respond(request, 200, await answer(request));
    } catch (error) {
      const { name, message } = Object(error);
      const code = name === 'TimeoutError' ? 'timeout' : message;
      const status = FAILURES.get(code);
      return respond(request, status ?? 502, toTold({ error: status ? code : 'no_answer' }));
    }
  };

  async function answer(request: Request): Promise<Told> {
    const { pathname, searchParams } = new URL(request.url);
    if (request.method !== 'GET') throw new Error('only_get');
    if (!isOwnPage(request)) throw new Error('unknown_page');
    const question = findQuestion(pathname, searchParams);
    if (!question) throw new Error('unknown_question');
    const isEnglish = !/^(?:zh|$)/i.test(request.headers.get('accept-language') ?? '');
    const key = [pathname, isEnglish, question.address].join(' ');
    // A public site's web server sets this header. Without one, this machine's user is the only caller.
    const caller = request.headers.get('x-real-ip');
    const isForced = searchParams.has('refresh');
    return remember(key, () => ask(question, isEnglish, caller), isForced, caller);
  }

  async function ask(
    { address, request, read }: Question,
    isEnglish: boolean,
    caller: string | null,
  ): Promise<Told> {
    if (!mayAsk(new URL(address).host, caller)) throw new Error('rate_limit');
    const headers = { ...request?.headers, ...(isEnglish && { 'accept-language': ENGLISH }) };
    const found = await fetchOutside(address, { ...request, headers });
    if (found.status === 404 || found.status === 410) throw new Error('link_unavailable');
    if (found.status === 429) throw new Error('rate_limit');
    if (found.status === 408 || found.status === 504) throw new Error('timeout');
    if (found.status >= 400) throw new Error('no_answer');
    return toTold(read(found));
  }
}

const FAILURES = new Map([
  ['unknown_question', 400],
  ['address_refused', 400],
  ['unknown_page', 403],
  ['link_unavailable', 404],
  ['only_get', 405],
  ['rate_limit', 429],
  ['timeout', 504],
]);

const ENGLISH = 'en-US,en;q=0.9,zh;q=0.5';

type Told = { type: string; body: string };

const toTold = (said: unknown): Told =>
  typeof said === 'string'
    ? // Sent as plain text, since scripts of another site must not run under this address.
      { type: 'text/plain; charset=utf-8', body: said }
    : { type: 'application/json', body: JSON.stringify(said) };

/**
 * Only Tavrin's own pages may ask: no other site may make this machine load something. Pages of
 * installed applications and of the extension have no server beside them, so they may ask the
 * public service.
 */
function isOwnPage({ url, headers }: Request): boolean {
  const { host, hostname } = new URL(url);
  const site = headers.get('sec-fetch-site');
  if (site === 'same-origin' || site === 'none') return true;
  if (isApplication(headers)) return isPublicHost(hostname);
  if (site) return false;
  // Without encryption, browsers send no `sec-fetch-site`, only the address of the page that asks.
  const referer = headers.get('referer');
  return referer ? parseUrl(referer)?.host === host : isTool(hostname, headers);
}

/** Programs without an `origin`, such as `curl`, may ask from this machine itself. */
const isTool = (hostname: string, headers: Headers) =>
  /^(?:localhost|127\.0\.0\.1|\[::1\])$/.test(hostname) && !headers.has('origin');

const isApplication = (headers: Headers) =>
  /^(?:null|[a-z-]+-extension:.*)$/.test(headers.get('origin') ?? '');

function respond({ headers }: Request, status: number, { type, body }: Told): Response {
  return new Response(body, {
    status,
    headers: {
      'content-type': type,
      'x-content-type-options': 'nosniff',
      'content-security-policy': "default-src 'none'; sandbox",
      'cache-control': 'no-store',
      ...(isApplication(headers) && { 'access-control-allow-origin': '*' }),
    },
  });
}
