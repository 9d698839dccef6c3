import { dropEndMarks } from '../../utils/urlUtils';
import type { BoardItem, BoardItemId } from '../card/boardItem';
import { getBoardItemTitle } from '../card/boardItemTitle';
import {
  getBoardItemAppUrl,
  parseBoardReferenceUrl,
  parseReferenceUrl,
  type ReferenceTarget,
} from './referenceLinks';

export type Reference = { id: string; kind: ReferenceTarget['kind']; label: string };

export type ReferenceSegment = { text: string } | Reference;

export type ReferenceLink = ReferenceTarget & {
  source: string;
  index: number;
  label: string;
  address: string;
};

/** A text stands before and after each reference, if need be an empty one. */
export function splitReferenceSegments(text = ''): ReferenceSegment[] {
  const segments: ReferenceSegment[] = [];
  const codes = text.matchAll(CODE);
  let code: RegExpExecArray | undefined = codes.next().value;
  let end = 0;
  for (const { source, index, label, kind, sourceId: id } of findReferenceLinks(text)) {
    while (code && code.index + code[0].length <= index) code = codes.next().value;
    if (kind === 'task' && code && code.index < index) continue;
    segments.push({ text: text.slice(end, index) }, { id, kind, label });
    end = index + source.length;
  }
  return [...segments, { text: text.slice(end) }];
}

/** Each link to a card or task as it is written, those in code included. */
export function findReferenceLinks(text: string): ReferenceLink[] {
  return [...text.matchAll(MARKDOWN_LINK)].flatMap(
    ({ 0: source, 1: label = '', 2: address = '', index }) => {
      const target = parseReferenceUrl(address);
      return target ? [{ ...target, source, index, label, address }] : [];
    },
  );
}

export function findReferences(text: unknown): Reference[] {
  return hasLink(text) ? splitReferenceSegments(text).filter((segment) => 'kind' in segment) : [];
}

/** Most texts have none. Stored records may hold anything in place of a text. */
export function hasLink(text: unknown): text is string {
  return typeof text === 'string' && text.includes('](');
}

/** All addresses that a text shows as links, in reading order. */
export function extractLinks(text: unknown): string[] {
  if (typeof text !== 'string') return [];
  const prose = text.replace(CODE, '');
  return [...prose.matchAll(LINK_OR_ADDRESS)].map(
    ({ 0: address, 1: target, index }) => target ?? dropEndMarks(address, prose.slice(0, index)),
  );
}

/** Leads the links to a card to another one, or leaves only their labels. */
export function replaceBoardLinkInText(
  text: string,
  boardId: BoardItemId,
  item: BoardItem | null,
): string {
  return text.replace(MARKDOWN_LINK, (link, label, address) => {
    if (parseBoardReferenceUrl(address) !== String(boardId)) return link;
    return item ? createMarkdownLink(getBoardItemTitle(item), getBoardItemAppUrl(item.id)) : label;
  });
}

/** Drops from the label whatever would break the link. */
export function createMarkdownLink(label: string, address: string): string {
  return `[${label.replace(/[[\]\r\n]/g, ' ').replace(/(?<!\\)\\+$/, '')}](${address})`;
}

/** What a search must not find, since the user never sees it. */
export function stripReferenceUrls(text: string): string {
  return text
    .replace(/tavrin:\/\/[^\s<>)]*/gi, '')
    .replace(/https?:\/\/[^\s<>)]+/gi, (address) => (parseReferenceUrl(address) ? '' : address));
}

/** The reference that is being typed at the caret, after `[[` or `【【`. */
export function findReferenceTrigger(text: string, caret: number) {
  const match = text.slice(0, caret).match(/(?:\[\[|【【)([^[\]【】\r\n]*)$/);
  return match && { start: match.index ?? 0, end: caret, query: match[1] ?? '' };
}

// An opening bracket begins the label anew, so a text like "[1 [label](…)" keeps what stands before. An
// address ends where the next one may begin: to look for its end in all that follows would take each
// link of a long text as much time as the text is long.
export const MARKDOWN_LINK = /\[([^[\]\r\n]+)\]\(((?:(?!\]\()[^\s)])+)\)/g;
const LINK_OR_ADDRESS =
  /\[[^[\]\r\n]*\]\(((?:(?!\]\()[^\s)])+)(?:\s+"[^"]*")?\)|https?:\/\/[^\s<>"\])]+/gi;
const CODE = /(```|~~~)[\s\S]*?\1|`[^`\r\n]*`/g;
