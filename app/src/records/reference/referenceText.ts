import { dropEndMarks } from '../../utils/urlUtils';
import type { BoardItem, BoardItemId } from '../card/boardItem';
import { getBoardItemTitle } from '../card/boardItemTitle';
import {
  getBoardItemAppUrl,
  parseBoardReferenceUrl,
  parseReferenceUrl,
  type ReferenceTarget,
} from './referenceLinks';

export type Reference = {
  id: string;
  kind: ReferenceTarget['kind'];
  label: string;
  address: string;
};

export type ReferenceSegment = { text: string } | Reference;

export type ReferenceLink = ReferenceTarget & {
  source: string;
  index: number;
  label: string;
  address: string;
};

/**
 * Splits a text at its references. Before and after each reference there is a segment of text, which
 * may be empty.
 */
export function splitReferenceSegments(text = ''): ReferenceSegment[] {
  const segments: ReferenceSegment[] = [];
  const codes = text.matchAll(CODE);
  let code: RegExpExecArray | undefined = codes.next().value;
  let end = 0;
  for (const { source, index, label, address, kind, sourceId: id } of findReferenceLinks(text)) {
    while (code && code.index + code[0].length <= index) code = codes.next().value;
    if (kind === 'task' && code && code.index < index) continue;
    segments.push({ text: text.slice(end, index) }, { id, kind, label, address });
    end = index + source.length;
  }
  return [...segments, { text: text.slice(end) }];
}

/** All links to cards and tasks as they are written, including those in code. */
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

/**
 * A quick check, since most texts have no links. Stored records may hold another value instead of a
 * text.
 */
export function hasLink(text: unknown): text is string {
  return typeof text === 'string' && text.includes('](');
}

/** All addresses that a text shows as links, in their order. */
export function extractLinks(text: unknown): string[] {
  if (typeof text !== 'string') return [];
  const prose = text.replace(CODE, '');
  return [...prose.matchAll(LINK_OR_ADDRESS)].map(
    ({ 0: address, 1: target, index }) => target ?? dropEndMarks(address, prose.slice(0, index)),
  );
}

/** Makes the links to a card lead to another card, or replaces them by their labels. */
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

/** Creates a Markdown link, without the characters in the label that would break it. */
export function createMarkdownLink(label: string, address: string): string {
  return `[${label.replace(/[[\]\r\n]/g, ' ').replace(/(?<!\\)\\+$/, '')}](${address})`;
}

/** Removes the addresses of references. The user doesn't see them, so a search must not find them. */
export function stripReferenceUrls(text: string): string {
  return text
    .replace(/tavrin:\/\/[^\s<>)]*/gi, '')
    .replace(/https?:\/\/[^\s<>)]+/gi, (address) => (parseReferenceUrl(address) ? '' : address));
}

/** The start of a reference that the user is typing before the caret: `[[` or `【【` and a text. */
export function findReferenceTrigger(text: string, caret: number) {
  const match = text.slice(0, caret).match(/(?:\[\[|【【)([^[\]【】\r\n]*)$/);
  return match && { start: match.index ?? 0, end: caret, query: match[1] ?? '' };
}

// The label begins at the last opening bracket, so that a text like "[1 [label](…)" is kept before it.
// The address must not contain the start of another one, since the search would otherwise read the rest
// of a long text for each link.
export const MARKDOWN_LINK = /\[([^[\]\r\n]+)\]\(((?:(?!\]\()[^\s)])+)\)/g;
const LINK_OR_ADDRESS =
  /\[[^[\]\r\n]*\]\(((?:(?!\]\()[^\s)])+)(?:\s+"[^"]*")?\)|https?:\/\/[^\s<>"\])]+/gi;
const CODE = /(```|~~~)[\s\S]*?\1|`[^`\r\n]*`/g;
