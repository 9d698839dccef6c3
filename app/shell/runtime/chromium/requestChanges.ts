/*
 * Collects rules through `network` and applies them in `letPass` to each paused request, in the
 * order in which they were added. `getPatterns` tells which addresses the rules concern. A request
 * ends either with a response made from a `data:` address or by continuing with its changes.
 */
import type { CDPSession } from 'playwright';
import type { Network } from '../desktopRuntime';

type Headers = Record<string, string>;
type Paused = { requestId: string; request: { url: string; headers: Headers } };
type Change = { address?: string; headers?: Headers };
type Rule = {
  patterns: readonly string[];
  change: (address: string, headers: Headers) => Change;
};

/** What the shell changes about the requests of its pages, and of whatever they embed. */
export function createRequestChanges() {
  const rules: Rule[] = [];
  const add = (patterns: readonly string[], change: Rule['change']) =>
    void rules.push({ patterns, change });

  const network: Omit<Network, 'fetch'> = {
    redirectRequests: (patterns, redirect) =>
      add(patterns, (address) => ({ address: redirect(address) })),
    changeHeaders: (patterns, change) =>
      add(patterns, (_address, headers) => ({ headers: change(headers) })),
  };

  async function letPass(session: CDPSession, { requestId, request }: Paused) {
    let address: string | undefined;
    let headers: Headers | undefined;
    for (const { patterns, change } of rules) {
      if (!patterns.some((pattern) => matches(pattern, request.url))) continue;
      // Patterns and rules see the original address, even after an earlier rule has redirected it.
      // Headers build up instead: each rule gets what the one before it returned.
      const changed = change(request.url, headers ?? request.headers);
      // The first rule that answers an address wins. One that answers undefined leaves the choice
      // to later rules.
      address ??= changed.address;
      headers = changed.headers ?? headers;
    }
    if (address?.startsWith('data:')) {
      await session.send('Fetch.fulfillRequest', { requestId, ...(await readDataUrl(address)) });
      return;
    }
    await session.send('Fetch.continueRequest', {
      requestId,
      url: address,
      headers: headers && Object.entries(headers).map(([name, value]) => ({ name, value })),
    });
  }

  return {
    network,
    getPatterns: () => rules.flatMap(({ patterns }) => patterns),
    letPass,
  };
}

/** `*://*.example.org/*` stands for the site and all below it, but for no other that names it. */
function matches(pattern: string, address: string): boolean {
  const [scheme = '', rest = ''] = pattern.split('://');
  const host = rest.split('/')[0] ?? '';
  const expression = [
    scheme === '*' ? 'https?' : scheme,
    '://',
    host.startsWith('*.') ? `([^/]+\\.)?${toExpression(host.slice(2))}` : toExpression(host),
    toExpression(rest.slice(host.length)),
  ].join('');
  return new RegExp(`^${expression}$`).test(address);
}

/**
 * Escapes first and leaves out `*`, since the dot of an inserted `.*` would otherwise be escaped
 * as well.
 */
const toExpression = (text: string) =>
  text.replace(/[.+?^${}()|[\]\\]/g, String.raw`\$&`).replaceAll('*', '.*');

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
