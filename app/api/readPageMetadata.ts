import { decodeHTMLStrict } from 'entities';
import { SAXParser } from 'parse5-sax-parser';
import { isUsefulLinkTitle } from '../src/records/card/linkTitles';
import { isRecord } from '../src/utils/isRecord';
import { decodeText } from './decodeText';
import type { PublicAnswer } from './fetchPublic';
import { isPublicHost } from './publicAddress';

export type PageMetadata = { title?: string; description?: string; icon?: string };

/** Reads what a page says about itself. Empty if a login, a consent page or an error came instead. */
export function readPageMetadata(answer: PublicAnswer, asked: string): PageMetadata {
  const { tags, title, things } = readTags(readHtml(answer));
  const tag = (...names: string[]) => names.map((name) => tags.get(name)).find(Boolean);
  const thing = things.find(isAboutPage) ?? {};
  const ownName = thing.headline ?? thing.title ?? thing.name;

  const titles = [tag('og:title'), tag('twitter:title'), ownName, title]
    .map(toLine)
    .filter((line) => isUsefulLinkTitle({ title: line, titleSource: 'page' }, asked))
    .filter((line) => !OBSTACLES.test(line));
  // Some sites give every page the name of the site as its title.
  const best = titles.find((line) => line !== tag('og:site_name')) ?? titles[0];
  if (!best || isGate(answer.url, new URL(asked))) return {};

  const [image] = [thing.image ?? thing.thumbnailUrl].flat();
  const description =
    tag('og:description', 'twitter:description', 'description') ?? thing.description;
  const pictures = [
    tag('og:image', 'og:image:url', 'og:image:secure_url', 'twitter:image', 'twitter:image:src'),
    isRecord(image) ? image.url : image,
    tag('apple-touch-icon', 'apple-touch-icon-precomposed', 'icon', 'shortcut icon'),
  ];
  return {
    title: best,
    description: toLine(description) || undefined,
    icon: pictures.map((picture) => toPicture(picture, answer.url)).find(Boolean),
  };
}

export function readHtml({ body, type }: PublicAnswer): string {
  return decodeText(body, type, (text) => readTags(text).tags.get('charset'));
}

/** Titles of pages that come in place of the wanted one: robot checks, consent, logins, errors. */
const OBSTACLES = new RegExp(
  `^(?:${[
    'attention required',
    'before you continue(?: to [^|–—-]+)?',
    'robot check',
    'are you (?:a robot|human)',
    '(?:please )?verify(?:ing)? (?:that )?you are (?:a )?human',
    'human verification',
    'checking your browser[^|–—-]*',
    '(?:vercel )?security checkpoint',
    'pardon our interruption',
    'access to this page has been denied',
    '.{0,4}安全验证',
    '(?:error )?404',
    '(?:page )?not found',
    '50\\d (?:internal server error|bad gateway|service (?:temporarily )?unavailable|gateway time-?out)',
    '出错[了啦]',
  ].join('|')})[!?.…！]*(?:\\s*[-–—|_].*)?$`,
  'i',
);

/** Whether a login or consent page came instead: its address names the wanted page, to lead back. */
function isGate(shown: URL, asked: URL): boolean {
  return [...shown.searchParams.values()].some((value) => {
    if (!/^(?:https?:\/)?\//.test(value) || !URL.canParse(value, asked.href)) return false;
    const { host, pathname } = new URL(value, asked);
    return host === asked.host && pathname === asked.pathname && pathname !== shown.pathname;
  });
}

/** Whether this data describes the page. Much of it describes the site, its owner or its place. */
function isAboutPage({ '@type': type }: Record<string, unknown>): boolean {
  const types = /Article|Posting|Product|Recipe|Video|Movie|Book|Event|Course|Music|Podcast/;
  return types.test(String(type));
}

function readTags(html: string) {
  const tags = new Map<string, string>();
  const things: Record<string, unknown>[] = [];
  let title = '';
  let text = '';
  let isThing = false;
  let drawings = 0;
  const keep = (name = '', value = '') => {
    const key = name.trim().toLowerCase();
    if (value.trim() && !tags.has(key)) tags.set(key, value);
  };

  const parser = new SAXParser();
  parser.on('startTag', ({ tagName, attrs, selfClosing }) => {
    text = '';
    const said = Object.fromEntries(attrs.map(({ name, value }) => [name, value]));
    if (tagName === 'svg' && !selfClosing) drawings++;
    if (tagName === 'script') isThing = said.type === 'application/ld+json';
    if (tagName === 'link') keep(said.rel, said.href);
    if (tagName === 'meta') {
      keep(said.property ?? said.name, said.content);
      keep('charset', said.charset ?? said.content?.match(/^text\/html;\s*charset=([\w-]+)/i)?.[1]);
    }
  });
  parser.on('text', (part) => {
    text += part.text;
  });
  parser.on('endTag', ({ tagName }) => {
    if (tagName === 'svg') drawings = Math.max(0, drawings - 1);
    // A `title` inside a drawing names the drawing, not the page.
    if (tagName === 'title' && drawings === 0) title ||= text;
    if (tagName === 'script' && isThing) things.push(...readThings(text));
    text = '';
  });
  parser.end(html);
  return { tags, title, things };
}

function readThings(text: string): Record<string, unknown>[] {
  try {
    const things = [JSON.parse(text)].flat().filter(isRecord);
    return things.flatMap((thing) => [thing, ...[thing['@graph']].flat().filter(isRecord)]);
  } catch {
    return [];
  }
}

const LONGEST_LINE = 500;

function toLine(value: unknown): string {
  if (typeof value !== 'string') return '';
  // Some sites escape their titles twice, or put markup into them.
  let line = decodeHTMLStrict(value.slice(0, 4 * LONGEST_LINE));
  for (let marked = ''; marked !== line; ) {
    marked = line;
    line = line.replace(/<([a-z][a-z\d]*)\b[^<>]*>([^<>]*)<\/\1>/gi, '$2');
  }
  return line.replace(/\s+/g, ' ').trim().slice(0, LONGEST_LINE);
}

/** Leaves out pictures in the user's own network: a strange page must not make the browser ask there. */
function toPicture(source: unknown, page: URL): string | undefined {
  if (typeof source !== 'string' || !URL.canParse(source, page.href)) return;
  const url = new URL(source, page);
  const isPicture = /^https?:$/.test(url.protocol) && isPublicHost(url.hostname);
  return isPicture || /^data:image\//i.test(source) ? url.href : undefined;
}
