import { getDesktopBridge } from '../../bridge/pageHost';
import { parseWebUrl } from '../../records/media/mediaHosts';
import { isRecord } from '../../utils/isRecord';
import { toLine } from './linkAttempts';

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
      return parseWebUrl(new URL(source, address).href)?.href;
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

/** Only the desktop application may read the pages of other sites. */
export async function fetchPage(
  address: string,
  options?: { headers?: Record<string, string> },
): Promise<string | null> {
  try {
    const answer = await getDesktopBridge()?.fetchHtmlContent?.(address, options);
    return typeof answer === 'string' ? answer : null;
  } catch {
    return null;
  }
}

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
