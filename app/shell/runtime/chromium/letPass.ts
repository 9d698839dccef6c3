/*
 * Answers a paused request over the session: where `rules` leads to a `data:` address, the decoded
 * content is sent back as the response, and otherwise the request continues with what the rules
 * have changed.
 */
import type { CDPSession } from 'playwright';
import type { createRequestRules } from '../requestRules';

type Paused = { requestId: string; request: { url: string; headers: Record<string, string> } };

/** Lets a request continue, after the shell's rules have changed it. */
export async function letPass(
  session: CDPSession,
  rules: ReturnType<typeof createRequestRules>,
  { requestId, request }: Paused,
) {
  const url = rules.redirect(request.url);
  if (url?.startsWith('data:')) {
    await session.send('Fetch.fulfillRequest', { requestId, ...(await readDataUrl(url)) });
    return;
  }
  const headers = rules.changeHeaders(request.url, request.headers);
  // Undefined `url` or `headers` leave that part of the request as it was. Headers count as
  // changed by identity, not by content, so a copy with equal entries is sent too.
  await session.send('Fetch.continueRequest', {
    requestId,
    url,
    headers:
      headers === request.headers
        ? undefined
        : Object.entries(headers).map(([name, value]) => ({ name, value })),
  });
}

async function readDataUrl(address: string) {
  const response = await fetch(address);
  return {
    responseCode: 200,
    responseHeaders: [
      { name: 'content-type', value: response.headers.get('content-type') ?? '' },
      { name: 'access-control-allow-origin', value: '*' },
    ],
    body: Buffer.from(await response.arrayBuffer()).toString('base64'),
  };
}
