import { Readable } from 'node:stream';

/** Lets a handler that works with standard `Request` objects answer a request of Node.js. */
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
  // The body is read before anything is sent, so that the caller can still answer with an error.
  const body = Buffer.from(await answer.arrayBuffer());
  response.writeHead(answer.status, Object.fromEntries(answer.headers)).end(body);
}
