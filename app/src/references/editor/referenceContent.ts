import { findReferenceLinks, type ReferenceLink } from '../../records/reference/referenceText';
import type { Offsets } from './editHistory';

export type GetLook = (link: ReferenceLink) => Pick<HTMLElement, 'textContent' | 'tabIndex'>;

type Piece = string | ReferenceLink | Filler;

/**
 * An element in a line that begins without text, so that the caret has a place there: at the end of the
 * field, or before a token.
 */
type Filler = { filler: 'br' | 'span' };

/**
 * Shows a text as text nodes and tokens. Returns whether anything had to change. Nodes that are right
 * already stay, so that only the changed ones are laid out again.
 */
export function renderReferenceTokens(
  field: HTMLElement,
  value: string,
  getLook: GetLook,
): boolean {
  const pieces = splitText(value);
  const nodes = Array.from(field.childNodes);
  const most = Math.min(pieces.length, nodes.length);
  let head = 0;
  while (head < most && isShowing(nodes[head], pieces[head])) head++;
  let tail = 0;
  while (head + tail < most && isShowing(nodes.at(-1 - tail), pieces.at(-1 - tail))) tail++;

  const following = nodes[nodes.length - tail] ?? null;
  for (const node of nodes.slice(head, nodes.length - tail)) node.remove();
  for (const piece of pieces.slice(head, pieces.length - tail)) {
    field.insertBefore(createNode(piece, getLook), following);
  }
  return head + tail < Math.max(pieces.length, nodes.length);
}

function splitText(value: string): Piece[] {
  const pieces: Piece[] = [];
  let end = 0;
  for (const link of findReferenceLinks(value)) {
    pieces.push(value.slice(end, link.index));
    if (value[link.index - 1] === '\n') pieces.push({ filler: 'span' });
    pieces.push(link);
    end = link.index + link.source.length;
  }
  pieces.push(value.slice(end));
  if (value.endsWith('\n')) pieces.push({ filler: 'br' });
  else if (end && end === value.length) pieces.push({ filler: 'span' });
  return pieces.filter((piece) => piece !== '');
}

function isShowing(node: Node | undefined, piece: Piece | undefined): boolean {
  if (!node || piece === undefined) return false;
  if (typeof piece === 'string') return node instanceof Text && node.data === piece;
  if ('filler' in piece) return node.isEqualNode(createFiller(piece));
  return isToken(node) && node.dataset.referenceToken === piece.source;
}

function createNode(piece: Piece, getLook: GetLook): Node {
  if (typeof piece === 'string') return document.createTextNode(piece);
  return 'filler' in piece ? createFiller(piece) : createToken(piece, getLook);
}

export function readContent({ childNodes }: Node): string {
  return Array.from(childNodes, readPiece).join('');
}

function readPiece(node: ChildNode): string {
  if (node instanceof Text) return node.data;
  if (isToken(node)) return node.getAttribute('data-reference-token') ?? '';
  // At the end of the field, a line break only gives the caret an empty line. It isn't part of the
  // text.
  if (node instanceof HTMLBRElement) return isEndingBreak(node) || isFiller(node) ? '' : '\n';
  if (node instanceof HTMLSpanElement) return readContent(node).replace(NO_SPACE, '');
  // Some browsers put a new line into an element of its own.
  const isOwnLine = node instanceof HTMLDivElement && node.previousSibling;
  return (isOwnLine ? '\n' : '') + readContent(node);
}

/** Updates the titles of the tokens, and nothing else. */
export function refreshTokens(field: HTMLElement, getLook: GetLook) {
  for (const token of field.querySelectorAll<HTMLElement>('[data-reference-token]')) {
    const [link] = findReferenceLinks(readPiece(token));
    if (link) Object.assign(token, getLook(link));
  }
}

export function findToken(target: EventTarget | null): HTMLElement | null {
  const element = target instanceof Text ? target.parentElement : (target as Element | null);
  return element?.closest<HTMLElement>('[data-reference-token]') ?? null;
}

function isToken(node: Node): node is HTMLElement {
  return node instanceof HTMLAnchorElement && node.hasAttribute('data-reference-token');
}

/** The selected range of the text. A selection outside of the field counts as the start of the text. */
export function getSelectionOffsets(field: HTMLElement): Offsets {
  const selection = getSelection();
  if (!selection?.rangeCount) return [0, 0];
  const { anchorNode, focusNode } = selection;
  if (!field.contains(anchorNode) || !field.contains(focusNode)) return [0, 0];
  const { startContainer, startOffset, endContainer, endOffset } = selection.getRangeAt(0);
  return [getOffset(field, startContainer, startOffset), getOffset(field, endContainer, endOffset)];
}

/**
 * Where a selection begins and ends. The end comes first in the text if the user selects backwards.
 * Points outside of the text count as the nearest place in it.
 */
export function getSelectedOffsets(field: HTMLElement, selection: Selection): Offsets {
  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection;
  return [
    getNearestOffset(field, anchorNode ?? field, anchorOffset),
    getNearestOffset(field, focusNode ?? field, focusOffset),
  ];
}

function getNearestOffset(field: HTMLElement, node: Node, offset: number): number {
  const range = new Range();
  range.selectNodeContents(field);
  const side = range.comparePoint(node, offset);
  if (side) return side < 0 ? 0 : readContent(field).length;
  const token = findToken(node);
  if (!token) return getOffset(field, node, offset);
  range.selectNodeContents(token);
  const { length } = range.toString();
  range.setEnd(node, offset);
  const [start, end] = getTokenOffsets(field, token);
  return range.toString().length < length / 2 ? start : end;
}

/** The position in the text that belongs to a point in the field's elements. */
export function getOffset(field: HTMLElement, node: Node, offset: number): number {
  const isPiece = node instanceof Text && node.parentNode === field;
  if (node !== field && !isPiece) {
    const range = new Range();
    range.setStart(field, 0);
    range.setEnd(node, offset);
    return readContent(range.cloneContents()).length;
  }
  let length = isPiece ? offset : 0;
  // The browser asks for this at every key, so the length is summed up instead of copying the text
  // before.
  let before = isPiece ? node.previousSibling : (field.childNodes[offset - 1] ?? null);
  for (; before; before = before.previousSibling) length += readPiece(before).length;
  return length;
}

export function getTokenOffsets(field: HTMLElement, token: HTMLElement): Offsets {
  const end = getOffset(field, token, 0);
  return [end - readPiece(token).length, end];
}

export function selectOffsets(field: HTMLElement, start: number, end: number) {
  const [from, to] = [findPoint(field, start), findPoint(field, end)];
  getSelection()?.setBaseAndExtent(...from, ...to);
}

/**
 * The point in the field's elements that belongs to a position in the text. A position inside a token
 * becomes the point behind it.
 */
function findPoint(field: HTMLElement, offset: number): [Node, number] {
  let rest = Math.max(0, offset);
  for (const [index, node] of field.childNodes.entries()) {
    const { length } = readPiece(node);
    // At the end of a text node that ends with a line break, some browsers show the caret in the line
    // before.
    const isNextLine = rest === length && node instanceof Text && node.data.endsWith('\n');
    if (rest > length || isNextLine) rest -= length;
    else if (node instanceof Text) return [node, rest];
    else return [field, rest > 0 ? index + 1 : index];
  }
  return [field, field.childNodes.length];
}

function createToken(link: ReferenceLink, getLook: GetLook) {
  const { source, address, kind, sourceId } = link;
  const token = document.createElement('a');
  token.className = 'reference-input-token';
  token.contentEditable = 'false';
  token.href = address;
  Object.assign(token.dataset, {
    referenceToken: source,
    referenceId: sourceId,
    referenceKind: kind,
  });
  return Object.assign(token, getLook(link));
}

function isEndingBreak(node: Node): boolean {
  return node instanceof HTMLBRElement && !node.nextSibling;
}

function isFiller(node: Node): boolean {
  return node instanceof HTMLBRElement && 'referenceFiller' in node.dataset;
}

/** A space without width. */
const NO_SPACE = '\u200b';

function createFiller({ filler: tag }: Filler) {
  const filler = document.createElement(tag);
  filler.dataset.referenceFiller = '';
  if (tag === 'span') filler.textContent = NO_SPACE;
  return filler;
}
