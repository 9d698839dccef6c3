/*
 * Collects redirects and header changes, and applies those whose patterns match a request's
 * address. Each addition calls onChange, so that the owner can register the grown list of
 * patterns.
 */
import type { Network } from './desktopRuntime';

type Headers = Record<string, string>;
type Rule<Change> = { patterns: readonly string[]; change: Change };

/** What the shell changes in the requests of its pages and of their frames. */
export function createRequestRules(onChange = () => {}) {
  const redirects: Rule<(address: string) => string | undefined>[] = [];
  const headerChanges: Rule<(headers: Headers) => Headers>[] = [];

  const network: Omit<Network, 'fetch' | 'fetchPublic'> = {
    redirectRequests(patterns, change) {
      redirects.push({ patterns, change });
      onChange();
    },
    changeHeaders(patterns, change) {
      headerChanges.push({ patterns, change });
      onChange();
    },
  };

  return {
    network,
    getPatterns: (): string[] =>
      [...redirects, ...headerChanges].flatMap(({ patterns }) => patterns),
    // The first rule that gives an address wins, in the order of adding.
    redirect: (address: string): string | undefined =>
      findRules(redirects, address)
        .map(({ change }) => change(address))
        .find(Boolean),
    // Each rule gets the headers that the one before it returned. Without a match, they stay as
    // they were.
    changeHeaders: (address: string, headers: Headers): Headers =>
      findRules(headerChanges, address).reduce((changed, { change }) => change(changed), headers),
  };
}

const findRules = <Change>(rules: readonly Rule<Change>[], address: string) =>
  rules.filter(({ patterns }) => patterns.some((pattern) => matches(pattern, address)));

/**
 * `*://*.example.org/*` matches a site and its subdomains, but no other site whose address contains
 * its name.
 */
function matches(pattern: string, address: string): boolean {
  // The host *.example.org becomes ([^/]+\.)?example\.org, which fits example.org and
  // a.example.org, but not myexample.org.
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
 * Escaping comes first and spares the star. The other way round, the dot of each inserted .* would
 * be escaped too.
 */
const toExpression = (text: string) =>
  text.replace(/[.+?^${}()|[\]\\]/g, String.raw`\$&`).replaceAll('*', '.*');
