import type { DesktopBridge } from '../../bridge/desktopBridge';
import { isRecord } from '../../utils/isRecord';
import { inTime } from './getJsonWithTimeout';
import { isPicture, type LinkRequest, toLine } from './linkAttempts';

/** What a page says about itself. Nothing of it runs or loads. */
export function readPage(html: string, address: string) {
  const page = new DOMParser().parseFromString(html, 'text/html');
  const text = (selector: string) => toLine(page.querySelector(selector)?.textContent ?? '');
  /** The first of these that the page has. */
  const meta = (...names: string[]) => {
    for (const name of names) {
      const tag = page.querySelector(`meta[property="${name}"], meta[name="${name}"]`);
      const content = toLine(tag?.getAttribute('content') ?? '');
      if (content) return content;
    }
  };
  return {
    text,
    meta,
    title: toLine(page.title),
    link: (selector: string) => page.querySelector(selector)?.getAttribute('href') ?? undefined,
    /** A picture's address as a card may show it. */
    picture: (source: unknown = meta('og:image')) => {
      if (typeof source !== 'string' || !URL.canParse(source, address)) return;
      const { href, protocol } = new URL(source, address);
      return protocol !== 'data:' && isPicture(href) ? href : undefined;
    },
    /** What the page tells search engines about a thing of this kind. */
    thing: (type: string) => {
      for (const { textContent } of page.querySelectorAll('script[type="application/ld+json"]')) {
        const thing = findThing(parse(textContent), type);
        if (thing) return thing;
      }
    },
  };
}

/** Only the desktop application may read the pages of other sites, and hands in how. */
export type PageRequest = LinkRequest & { fetchHtml?: FetchHtml };
type FetchHtml = DesktopBridge['fetchHtmlContent'];
type PageOptions = NonNullable<Parameters<FetchHtml>[1]>;

/** Null when the page cannot be read. */
export async function fetchPage(
  fetchHtml: FetchHtml,
  address: string,
  { signal, timeoutMs = 8000, headers, cache }: TimedPage = {},
): Promise<string | null> {
  try {
    const ask = () => fetchHtml(address, { headers, cache });
    const answer = await inTime<unknown>(ask, timeoutMs, signal);
    return typeof answer === 'string' ? answer : null;
  } catch {
    return null;
  }
}

type TimedPage = Pick<LinkRequest, 'signal'> & PageOptions & { timeoutMs?: number };

export const toText = (value: unknown) => (typeof value === 'string' ? toLine(value) : '');

function findThing(value: unknown, type: string): Record<string, unknown> | undefined {
  if (typeof value !== 'object' || !value) return;
  if (isRecord(value) && [value['@type']].flat().includes(type)) return value;
  for (const part of Object.values(value)) {
    const thing = findThing(part, type);
    if (thing) return thing;
  }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
