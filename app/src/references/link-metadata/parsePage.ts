import type { DesktopBridge } from '../../bridge/desktopBridge';
import { inTime } from '../../utils/inTime';
import { isRecord } from '../../utils/isRecord';
import { isPicture, type LinkRequest, toLine } from './linkAttempts';

/** Reads a page's description of itself. No script of the page runs, and no picture loads. */
export function parsePage(html: string, address: string) {
  const page = new DOMParser().parseFromString(html, 'text/html');
  const text = (selector: string) => toLine(page.querySelector(selector)?.textContent ?? '');
  /** The first of these meta tags that the page has. */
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
    /** The address of a picture, if a card may show it. */
    picture: (source: unknown = meta('og:image')) => {
      if (typeof source !== 'string' || !URL.canParse(source, address)) return;
      const { href, protocol } = new URL(source, address);
      return protocol !== 'data:' && isPicture(href) ? href : undefined;
    },
    /** What the page tells search engines about a thing of this type. */
    thing: (type: string) => {
      for (const { textContent } of page.querySelectorAll('script[type="application/ld+json"]')) {
        const thing = findThing(parse(textContent), type);
        if (thing) return thing;
      }
    },
  };
}

/**
 * `fetchHtml` is the desktop application's function that reads pages of other sites. Browsers forbid
 * that to pages.
 */
export type PageRequest = LinkRequest & { fetchHtml?: FetchHtml };
type FetchHtml = DesktopBridge['fetchHtmlContent'];
type PageOptions = NonNullable<Parameters<FetchHtml>[1]>;

/** Returns null if the page can't be read. */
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
