import { isRecord } from '../../../src/utils/isRecord';
import { answerAssistant } from './answerAssistant';
import type { Project } from './database';
import { openImage } from './images';
import { OPERATIONS } from './operations';
import { readQuery, readRequest } from './readInput';
import { digest, openAccount, readBody } from './receive';
import { type Refusal, refuse, toRefusal } from './refusal';
import { runTool } from './runTool';

/** The user's tasks and board for phones, scripts and assistants, each with the user's own key. */
export function createHandler(project: Project) {
  return async (request: Request): Promise<Response> => {
    try {
      const { pathname, searchParams } = new URL(request.url);
      if (pathname.endsWith('/mcp')) return await answerAssistant(request, project);

      const path = /\/(?:api|tasks-api)\/v1(\/.*)$/.exec(pathname)?.[1] ?? '';
      const [, image] = /^\/images\/(.+)$/.exec(path) ?? [];
      if (image && request.method === 'GET') return await openImage(project, image, searchParams);
      const places = OPERATIONS.map((operation) => ({
        operation,
        id: matchPath(operation.path, path),
      }));
      const known = places.filter(({ id }) => id !== undefined);
      if (!known.length) refuse(404, 'not_found');
      const { operation, id } =
        known.find(({ operation }) => operation.method === request.method) ??
        refuse(405, 'method_not_allowed');

      const database = await openAccount(request, project);
      const isRead = operation.method === 'GET';
      const fields = isRead ? readQuery(operation, searchParams) : await readBody(request);
      if (!isRecord(fields)) return refuse(400, 'invalid_body');
      const requestId = isRead ? undefined : readRequestId(request);
      const { tool, input } = readRequest(operation, fields, id || undefined, requestId);
      const answer = await runTool(database, tool, input);
      return isRead ? sendUnlessKnown(request, answer) : send(answer, operation.status);
    } catch (thrown) {
      return sendRefusal(toRefusal(thrown));
    }
  };
}

/**
 * Web requests carry their id in a header. Tools call it `requestId`, so their errors would name
 * the wrong thing.
 */
function readRequestId({ headers }: Request): string {
  const key = headers.get('idempotency-key') || refuse(400, 'missing_idempotency_key');
  return key.length > 128 ? refuse(400, 'invalid_idempotency_key') : key;
}

/** The id within a path. It is empty if the pattern has none, and undefined if the path doesn't match. */
function matchPath(pattern: string, path: string): string | undefined {
  const [before = '', after] = pattern.split('{id}');
  if (after === undefined) return path === pattern ? '' : undefined;
  const id = path.slice(before.length, path.length - after.length);
  const isMeant = path === before + id + after && id !== '' && !id.includes('/');
  try {
    return isMeant ? decodeURIComponent(id) : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Answers 304 if the client knows the answer already. The time of the last change is left out of
 * the comparison, since that may have been anywhere in the user's data.
 */
async function sendUnlessKnown({ headers }: Request, answer: object): Promise<Response> {
  const isTime = (name: string) => name === 'exportedAt';
  const text = JSON.stringify(answer, (name, value) => (isTime(name) ? undefined : value));
  const tag = `"${(await digest(text)).slice(0, 32)}"`;
  const isKnown = headers.get('if-none-match')?.includes(tag);
  return isKnown
    ? new Response(null, { status: 304, headers: { ...HEADERS, etag: tag } })
    : send(answer, 200, { etag: tag });
}

const HEADERS = { 'cache-control': 'private, no-cache', 'x-content-type-options': 'nosniff' };

const send = (value: object, status = 200, headers = {}) =>
  Response.json(value, { status, headers: { ...HEADERS, ...headers } });

const sendRefusal = ({ status, error, retryAfter, task }: Refusal) =>
  send({ error, task }, status, retryAfter ? { 'retry-after': String(retryAfter) } : {});
