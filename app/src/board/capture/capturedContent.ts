import { SORT_DRAG_MIME } from '../../hooks/drag/sortDragData';
import { TASK_DRAG_MIME } from '../../hooks/drag/taskDragData';
import { getCardLink } from '../../records/card/linkFacts';
import { IMAGE_FILE } from '../../utils/urlUtils';

/** What was dropped or pasted: the text for a card, and files. */
export type Captured = { text?: string; files?: readonly File[] };

const TEXT_TYPES = ['text/plain', 'public.utf8-plain-text', 'public.plain-text', 'text'];
const LINK_TYPES = ['text/uri-list', 'text/x-moz-url', 'public.url', 'url'];
const HTML_TYPES = ['text/html', 'public.html', 'com.apple.webarchive'];
const LINK_ATTRIBUTES = ['src', 'href', 'data-src', 'data-original', 'srcset'];

/**
 * Whether the board would take what is dragged. Until the drop, only the types of the data are
 * known. Tasks are refused, since they belong to their list.
 */
export function acceptsBoardDrop(data: DataTransfer | null): boolean {
  const types = data?.types;
  if (!types || isFromList(types)) return false;
  return types.some((type) =>
    /^files$|^text\/|^public\.|html|url|plain-text|webarchive|x-moz-file/i.test(type),
  );
}

const isFromList = (types: readonly string[]) =>
  [TASK_DRAG_MIME, SORT_DRAG_MIME, 'application/json'].some((type) => types.includes(type));

/**
 * Reads what was dropped. Has to be called within the listener of the drop, since the browser gives
 * no access to the data afterwards.
 */
export function readDrop(data: DataTransfer): Captured {
  const read = (types: readonly string[]) =>
    types.map((type) => data.getData(type)).find((text) => text.trim()) ?? '';
  const files = [...data.files];
  const written = read(TEXT_TYPES);
  const html = written ? '' : read(HTML_TYPES);
  const text = written || parseHtml(html).body.textContent;
  // Links in the HTML count only if there is no plain text: a selected passage contains the
  // addresses of all its links, but the user means its words.
  const links = read(LINK_TYPES).match(WEB_LINKS) ?? findLinkInPage(html);
  if (hasWords(text, files)) {
    const missing = links.filter((link) => !text.includes(link));
    return { text: [text, ...missing].join('\n'), files: links.length ? [] : files };
  }
  const link = links.join('\n') || text.match(WEB_LINKS)?.[0];
  if (link) return { text: link };
  return files.length ? { files } : { text };
}

const WEB_LINKS = /https?:\/\/[^\s"'<>]+/gi;

/** Whether the text says more than the name of a file or the address of a link that came with it. */
function hasWords(written: string, files: readonly File[]): boolean {
  const text = written.trim();
  const isName = (line: string) => files.some(({ name }) => line.trim().endsWith(name));
  return text !== (getCardLink(text) ?? '') && !text.split(/[\r\n]+/).every(isName);
}

/** The first address in the HTML. For a picture within a link, that is the address of the link. */
function findLinkInPage(html: string): string[] {
  const holders = parseHtml(html).querySelectorAll(
    LINK_ATTRIBUTES.map((name) => `[${name}]`).join(),
  );
  for (const holder of holders) {
    for (const name of LINK_ATTRIBUTES) {
      const [address = ''] = holder.getAttribute(name)?.trim().split(/[\s,]/, 1) ?? [];
      const link = address.replace(/^\/\//, 'https://');
      if (/^https?:\/\//i.test(link)) return [link];
    }
  }
  return [];
}

/** Reads HTML without running its scripts or loading its pictures. */
const parseHtml = (html: string) => new DOMParser().parseFromString(html, 'text/html');

export const isImageFile = ({ type, name }: File) => /^image\//.test(type) || IMAGE_FILE.test(name);

export const isTextFile = ({ type, name }: File) =>
  type === 'text/plain' || /\.(?:txt|md|markdown|rtf)$/i.test(name);

/**
 * Reads what was pasted. Null leaves the paste to the text field that it goes into. Office programs
 * add a picture of the copied text: the board takes both, but in a text field only the text is
 * meant.
 */
export function readPaste(data: DataTransfer, isIntoField: boolean): Captured | null {
  const text = data.getData('text/plain');
  const files = [...data.files];
  const words = hasWords(text, files) ? text : '';
  if (isIntoField) return !words && files.some(isImageFile) ? { files } : null;
  if (files.length) return { text: words, files };
  return text.trim() ? { text } : null;
}
