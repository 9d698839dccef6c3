export type MarkdownPart = {
  text: string;
  /** How many lines of the whole text come before it. */
  linesBefore: number;
  /** To be shown as it was written. */
  isPlain: boolean;
};

/** What is shown at once. Beyond it, a text is taken apart, so that only what is read costs time. */
const PART_LENGTH = 10_000;

/** Cuts a long text between its blocks. */
export function splitMarkdown(text: string): MarkdownPart[] {
  const parts: MarkdownPart[] = [];
  let rest = text;
  let linesBefore = 0;
  // A block of code that goes on in the next part has to begin there again.
  let fence = '';
  while (rest.length > PART_LENGTH) {
    const end = findEnd(rest);
    add(rest.slice(0, end));
    rest = rest.slice(end);
  }
  if (rest || !parts.length) add(rest);
  return parts;

  function add(piece: string) {
    const part = fence + piece;
    parts.push({
      text: part,
      linesBefore: linesBefore - (fence ? 1 : 0),
      isPlain: isTangled(part),
    });
    linesBefore += piece.split('\n').length - 1;
    const fences = part.match(/^ {0,3}(?:```|~~~).*$/gm) ?? [];
    fence = fences.length % 2 ? `${fences.at(-1)}\n` : '';
  }
}

function findEnd(text: string): number {
  const start = text.slice(0, PART_LENGTH);
  for (const border of ['\n\n', '\n', ' ']) {
    const place = start.lastIndexOf(border);
    // Were the parts too small, there could be as many of them as letters.
    if (place > PART_LENGTH / 4) return place + border.length;
  }
  // Half of an emoji is none.
  return /[\ud800-\udbff]$/.test(start) ? PART_LENGTH - 1 : PART_LENGTH;
}

/**
 * Markdown can be written so that a few thousand characters hold up the page for seconds, or become
 * more elements than a browser can draw. No text that somebody reads looks like that.
 */
function isTangled(text: string): boolean {
  return (
    NESTED.test(text) ||
    text.split(NEXT_PARAGRAPH).some(isDense) ||
    text.split(/\n[ \t]*\n/).some(growsCells)
  );
}

/** A quotation or list within another one, a dozen times over. A row of marks alone is a divider. */
const NESTED = /^(?![-*_ \t]+$)(?:[ \t]*(?:>|(?:[-+*]|\d{1,9}[.)])(?=[ \t]))){13}/m;

const NEXT_PARAGRAPH = /\n(?=[ \t>]*(?:[-+*#|\n]|\d+[.)]))/;

const MARKS = 500;

/** The renderer compares each of these marks with all others of its paragraph. */
function isDense(paragraph: string): boolean {
  return paragraph.length > MARKS && (paragraph.match(/[*_~&]|!\[/g)?.length ?? 0) > MARKS;
}

/** Each row of a table gets as many cells as the first, however short it is. */
function growsCells(block: string): boolean {
  const rows = block.split('\n');
  const width = rows.reduce((most, row) => Math.max(most, row.split('|').length), 0);
  return rows.length * width > Math.max(block.length, 1000);
}
