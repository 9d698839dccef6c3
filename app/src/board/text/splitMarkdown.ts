export type MarkdownPart = {
  text: string;
  /** How many lines of the whole text come before this part. */
  linesBefore: number;
  /** Whether the part is shown as it was written, without rendering. */
  isPlain: boolean;
};

/** The length of a part. Only the parts that come into view are rendered. */
const PART_LENGTH = 10_000;

/** Splits a long text, if possible between its paragraphs. */
export function splitMarkdown(text: string): MarkdownPart[] {
  const parts: MarkdownPart[] = [];
  let rest = text;
  let linesBefore = 0;
  // The first line of a code block that began in an earlier part. It is repeated, so that the block
  // goes on.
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
    // Without a lower limit, a text could be split into thousands of tiny parts.
    if (place > PART_LENGTH / 4) return place + border.length;
  }
  // An emoji of two code units must not be split.
  return /[\ud800-\udbff]$/.test(start) ? PART_LENGTH - 1 : PART_LENGTH;
}

/**
 * Whether rendering would hold up the page for seconds, or create more elements than a browser can
 * draw. A few thousand characters are enough for that, but no text that somebody reads is like this.
 */
function isTangled(text: string): boolean {
  return (
    NESTED.test(text) ||
    text.split(NEXT_PARAGRAPH).some(isDense) ||
    text.split(/\n[ \t]*\n/).some(growsCells)
  );
}

/** A dozen nested quotations or lists. A line that holds only such marks is a divider. */
const NESTED = /^(?![-*_ \t]+$)(?:[ \t]*(?:>|(?:[-+*]|\d{1,9}[.)])(?=[ \t]))){13}/m;

const NEXT_PARAGRAPH = /\n(?=[ \t>]*(?:[-+*#|\n]|\d+[.)]))/;

const MARKS = 500;

/**
 * Whether a paragraph holds many marks of emphasis. The renderer compares each of them with all others.
 */
function isDense(paragraph: string): boolean {
  return paragraph.length > MARKS && (paragraph.match(/[*_~&]|!\[/g)?.length ?? 0) > MARKS;
}

/**
 * Whether a table's rows are much shorter than its first. The renderer fills each row with empty cells
 * up to the width of the table.
 */
function growsCells(block: string): boolean {
  const rows = block.split('\n');
  const width = rows.reduce((most, row) => Math.max(most, row.split('|').length), 0);
  return rows.length * width > Math.max(block.length, 1000);
}
