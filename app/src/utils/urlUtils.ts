/** The schemes of addresses that may be opened outside the application. */
export const ALLOWED_EXTERNAL_SCHEMES = [
  'http',
  'https',
  'notion',
  'obsidian',
  'x-callback-url',
  'vscode',
];

/** The first address in a text, with any scheme. */
export function extractUrl(text: string): string | null {
  // Only starts at the beginning of a word. Trying each letter of a long text would take seconds.
  return text.match(/(?<![a-z\d+.-])[\d+.-]*([a-z][a-z\d+.-]*:\/\/\S+)/i)?.[1] ?? null;
}

/**
 * Removes punctuation after an address. Marks of Markdown may belong to the address, unless the
 * text before it ends with the same marks.
 */
export function dropEndMarks(written: string, before = ''): string {
  const address = written.replace(/(?<!['.,;!，。；！])['.,;!，。；！]+$/, '');
  const opening = before.slice(-LONGEST_EMPHASIS).match(/[*_~`]+$/)?.[0] ?? '';
  const closing = [...opening].reverse().join('');
  return closing && address.endsWith(closing)
    ? dropEndMarks(address.slice(0, -closing.length))
    : address;
}

const LONGEST_EMPHASIS = 6;

export function sanitizeExternalUrl(url: string | null | undefined): string | null {
  const parsed = parseUrl(url ?? '');
  return parsed && ALLOWED_EXTERNAL_SCHEMES.includes(parsed.protocol.slice(0, -1))
    ? parsed.href
    : null;
}

/** Judges by the address alone, as a request for each pasted link would be too expensive. */
export function isLikelyImageUrl(value: unknown): boolean {
  const text = typeof value === 'string' ? value.trim() : '';
  if (/^data:image\//i.test(text)) return true;
  const url = parseUrl(text);
  if (!url) return IMAGE_FILE.test(text) || asksForImage(new URLSearchParams(text.split('?')[1]));
  if (!/^https?:$/.test(url.protocol)) return false;
  return (
    IMAGE_FILE.test(url.pathname) ||
    asksForImage(url.searchParams) ||
    (IMAGE_HOST.test(url.hostname) && asksForTransform(url.searchParams))
  );
}

const FORMATS = '(?:jpe?g|png|gif|webp|bmp|svg|heic|heif|avif)$';
export const IMAGE_FILE = new RegExp(`\\.${FORMATS}`, 'i');
const IMAGE_FORMAT = new RegExp(`^${FORMATS}`, 'i');

/** Sites whose addresses of pictures have no file name. */
const IMAGE_HOST =
  /^images\.|^(?:plus\.unsplash\.com|cdn\.pixabay\.com|cdn\.shopify\.com|cdn\.sanity\.io|media\.graphassets\.com|res\.cloudinary\.com|.+\.imgix\.net)$/;

function asksForImage(params: URLSearchParams): boolean {
  return ['format', 'fm'].some((name) => IMAGE_FORMAT.test(params.get(name) ?? ''));
}

function asksForTransform(params: URLSearchParams): boolean {
  const transforms = ['w', 'h', 'fit', 'crop', 'q', 'ixlib', 'ixid'];
  return (
    Boolean(params.get('auto')?.includes('format')) || transforms.some((name) => params.has(name))
  );
}

function parseUrl(text: string): URL | null {
  try {
    return new URL(text);
  } catch {
    return null;
  }
}
