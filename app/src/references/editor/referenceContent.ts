import { findReferenceLinks, type ReferenceLink } from '../../records/reference/referenceText';
import type { Offsets } from './editHistory';

export type GetLabel = (link: ReferenceLink) => string;

/** Shows a text as pieces of text and tokens, which the reader below turns back into the text. */
export function renderReferenceTokens(value: string, getLabel: GetLabel): Node[] {
  const nodes: Node[] = [];
  let end = 0;
  for (const link of findReferenceLinks(value)) {
    addText(value.slice(end, link.index));
    nodes.push(createToken(link, getLabel(link)));
    end = link.index + link.source.length;
  }
  addText(value.slice(end));
  if (value.endsWith('\n')) nodes.push(createFiller());
  return nodes;

  function addText(text: string) {
    if (text) nodes.push(document.createTextNode(text));
  }
}

export function readText({ childNodes }: Node): string {
  return Array.from(childNodes, readPiece).join('');
}

export function readPiece(node: ChildNode): string {
  if (node instanceof Text) return node.data;
  if (isToken(node)) return node.dataset.referenceToken ?? '';
  // At the end it only gives the caret an empty line to stand in, whoever put it there.
  if (node instanceof HTMLBRElement) return node.nextSibling && !isFiller(node) ? '\n' : '';
  // Browsers that open a line by themselves put it into a box.
  const isOwnLine = node instanceof HTMLDivElement && node.previousSibling;
  return (isOwnLine ? '\n' : '') + readText(node);
}

/** Whether the field holds nothing but what a text is rendered into. */
export function isTidy({ childNodes, lastChild }: Node): boolean {
  return Array.from(childNodes).every(
    (node) =>
      node instanceof Text || isToken(node) || (node === lastChild && node.nodeName === 'BR'),
  );
}

/** Gives the tokens their titles of today, and touches nothing around them. */
export function refreshTokens(field: HTMLElement, getLabel: GetLabel, canOpen: boolean) {
  for (const token of field.querySelectorAll<HTMLElement>('[data-reference-token]')) {
    token.tabIndex = canOpen ? 0 : -1;
    const [link] = findReferenceLinks(readPiece(token));
    const label = link && getLabel(link);
    if (label && token.textContent !== label) token.textContent = label;
  }
}

export function isToken(node: Node | null | undefined): node is HTMLAnchorElement {
  return node instanceof HTMLAnchorElement && 'referenceToken' in node.dataset;
}

/** The selected part of the text; a selection elsewhere counts as the start. */
export function getSelectionOffsets(field: HTMLElement): Offsets {
  const selection = getSelection();
  if (!selection?.rangeCount) return [0, 0];
  const { anchorNode, focusNode } = selection;
  if (!field.contains(anchorNode) || !field.contains(focusNode)) return [0, 0];
  const { startContainer, startOffset, endContainer, endOffset } = selection.getRangeAt(0);
  return [lengthUpTo(startContainer, startOffset), lengthUpTo(endContainer, endOffset)];

  function lengthUpTo(node: Node, offset: number): number {
    const range = new Range();
    range.setStart(field, 0);
    range.setEnd(node, offset);
    return readText(range.cloneContents()).length;
  }
}

export function selectOffsets(field: HTMLElement, start: number, end: number) {
  const [from, to] = [findPoint(field, start), findPoint(field, end)];
  getSelection()?.setBaseAndExtent(...from, ...to);
}

/** A token is never entered: inside of it means behind it. */
function findPoint(field: HTMLElement, offset: number): [Node, number] {
  let rest = Math.max(0, offset);
  for (const [index, node] of field.childNodes.entries()) {
    const { length } = readPiece(node);
    if (rest > length) rest -= length;
    else if (node instanceof Text) return [node, rest];
    else return [field, rest > 0 ? index + 1 : index];
  }
  return [field, field.childNodes.length];
}

function createToken({ source, address, kind, sourceId }: ReferenceLink, label: string) {
  const token = document.createElement('a');
  token.className = 'reference-input-token';
  token.contentEditable = 'false';
  token.href = address;
  token.textContent = label;
  Object.assign(token.dataset, {
    referenceToken: source,
    referenceId: sourceId,
    referenceKind: kind,
  });
  return token;
}

function isFiller(node: HTMLElement): boolean {
  return 'referenceFiller' in node.dataset;
}

function createFiller() {
  const filler = document.createElement('br');
  filler.dataset.referenceFiller = '';
  return filler;
}
