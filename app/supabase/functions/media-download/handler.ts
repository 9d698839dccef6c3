import { PRIVATE_MEDIA_PATH } from '../_shared/imagePath.ts';

/** What the function needs to know of the project that runs it. */
export type Project = { url: string; apiKey: string; fetch?: typeof fetch };

/**
 * Gives users their private pictures, temporary addresses of them, and the space that all of them
 * take up. The function has no rights of its own: it passes on the user's token, and row security
 * decides whose file it is.
 */
export function createHandler({ url, apiKey, fetch: ask = fetch }: Project) {
  return async (request: Request): Promise<Response> => {
    if (request.method === 'OPTIONS') return new Response(null, { status: 204, headers: HEADERS });
    const { searchParams } = new URL(request.url);
    const path = searchParams.get('path') ?? '';
    const isUsage = searchParams.get('operation') === 'usage';
    const operation = isUsage && request.method === 'GET' ? readUsage : OPERATIONS[request.method];
    if (!operation) return fail(405, 'method_not_allowed');
    // Otherwise, a path with `..` in it could lead to any other address of the project.
    if (!isUsage && !PRIVATE_MEDIA_PATH.test(path)) return fail(404, 'image_not_found');

    const authorization = request.headers.get('authorization') ?? '';
    const call = async (address: string, method = 'GET', body?: unknown) => {
      const answer = await ask(`${url}${address}`, {
        method,
        headers: { authorization, apikey: apiKey, 'content-type': 'application/json' },
        body: body === undefined ? undefined : JSON.stringify(body),
      });
      if (!answer.ok) throw await readStatus(answer);
      return answer;
    };
    try {
      return await operation(call, path, url);
    } catch (status) {
      if (status === 401 || status === 403) return fail(401, 'not_authenticated');
      if (status === 429) return fail(429, 'too_many_requests');
      return status === 404 ? fail(404, 'image_not_found') : fail(502, 'storage_unavailable');
    }
  };
}

type Call = (address: string, method?: string, body?: unknown) => Promise<Response>;

const BUCKET = 'user-uploads-metered';
const TICKET_SECONDS = 300;

const HEADERS = {
  'access-control-allow-origin': '*',
  'access-control-allow-headers': 'authorization, apikey, content-type, x-client-info',
  'access-control-allow-methods': 'GET, POST, DELETE',
  'access-control-expose-headers': 'retry-after',
  'cache-control': 'no-store',
  'x-content-type-options': 'nosniff',
};

const OPERATIONS: Record<string, (call: Call, path: string, url: string) => Promise<Response>> = {
  GET: async (call, path) => {
    const { body, headers } = await call(`/storage/v1/object/authenticated/${BUCKET}/${path}`);
    const type = headers.get('content-type') ?? 'application/octet-stream';
    return new Response(body, { headers: { ...HEADERS, 'content-type': type } });
  },
  POST: async (call, path, url) => {
    const expiresAt = Date.now() + TICKET_SECONDS * 1000;
    const address = `/storage/v1/object/sign/${BUCKET}/${path}`;
    const answer = await call(address, 'POST', { expiresIn: TICKET_SECONDS });
    const { signedURL } = await answer.json();
    return send({ url: `${url}/storage/v1${signedURL}`, expiresAt });
  },
  DELETE: async (call, path) => {
    const answer = await call(`/storage/v1/object/${BUCKET}`, 'DELETE', { prefixes: [path] });
    // The file service doesn't refuse to delete another user's file. It only leaves the file out of
    // its answer.
    if (!(await answer.json()).length) throw 404;
    return send({ deleted: true });
  },
};

async function readUsage(call: Call): Promise<Response> {
  const answer = await call('/rest/v1/rpc/get_image_usage', 'POST', {});
  return send({ currentUsage: await answer.json() });
}

/** The file service answers most refusals with 400, and names the real status in the body. */
async function readStatus(answer: Response): Promise<number> {
  const { statusCode } = await answer.json().catch(() => ({}));
  return Number(statusCode) || answer.status;
}

const fail = (status: number, error: string) => send({ error }, status);

const send = (value: unknown, status = 200) => Response.json(value, { status, headers: HEADERS });
