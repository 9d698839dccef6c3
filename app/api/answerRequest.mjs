import { Readable } from 'node:stream';

/** Has a request of Node.js answered by a handler of standard ones. */
export async function answerRequest(
  /** @type {(request: Request) => Promise<Response>} */ handler,
  /** @type {import('node:http').IncomingMessage} */ request,
  /** @type {import('node:http').ServerResponse} */ response,
) {
  const { url, method = 'GET', headers } = request;
  const hasBody = method !== 'GET' && method !== 'HEAD';
  const init = /** @type {RequestInit} */ ({
    method,
    headers,
    body: hasBody ? Readable.toWeb(request) : null,
    duplex: 'half',
  });
  const answer = await handler(new Request(`http://${headers.host}${url}`, init));
  // Whoever calls this can still answer a failure as long as nothing was sent.
  const body = Buffer.from(await answer.arrayBuffer());
  response.writeHead(answer.status, Object.fromEntries(answer.headers)).end(body);
}
