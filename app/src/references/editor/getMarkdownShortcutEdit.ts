/**
 * Turns a key press in a Markdown text into a single replacement, without changing the text
 * itself. `getMarkdownShortcutEdit` picks a helper by the keys, and the helper works from the
 * value and the selected offsets alone, so nothing is kept between calls. `start` and `end` count
 * in the old text, while `selection` counts in the text after the replacement.
 */
export type TextEdit = {
  start: number;
  end: number;
  text: string;
  selection?: readonly [start: number, end: number];
};

type Keys = Pick<KeyboardEvent, 'key' | 'code' | 'metaKey' | 'ctrlKey' | 'altKey' | 'shiftKey'>;

const MARKERS: Record<string, string> = { b: '**', i: '*', e: '`' };
const LIST_PREFIXES: Record<string, string> = { 7: '1. ', 8: '- ', 9: '- [ ] ' };
const PREFIX = /^(?:#{1,6} |[-+*] (?:\[[ x]\] )?|\d+[.)] )/i;
const LIST_OR_QUOTE = /^[ \t]*(?:[-+*] |\d+[.)] |>)/;
const LIST_MARKER = /^([ \t]*)(?:(\d+)([.)])[ \t]+|([-+*])[ \t]+(\[[ x]\](?:[ \t]+|$))?|>[ \t]?)/i;
const ADDRESS = 'https://';

/**
 * The edit that a key makes in a Markdown text: it sets a mark, a heading or a list, continues a list
 * or indents it. Null if the key does none of this.
 */
export function getMarkdownShortcutEdit(
  value: string,
  start: number,
  end: number,
  keys: Keys,
): TextEdit | null {
  const { altKey, shiftKey } = keys;
  const key = keys.key.toLowerCase();
  const isMod = keys.metaKey || keys.ctrlKey;
  // With Shift or Alt, the character of a digit key depends on the keyboard layout, so the position of
  // the key is read.
  const digit = keys.code.match(/^Digit([1-9])$/)?.[1] ?? '';

  // The check for an empty digit is needed, since an empty string also compares as less than '6'.
  if (isMod && altKey && digit && digit <= '6') {
    return togglePrefix(value, start, end, `${'#'.repeat(Number(digit))} `);
  }
  if (isMod && !altKey) {
    const prefix = shiftKey && LIST_PREFIXES[digit];
    if (prefix) return togglePrefix(value, start, end, prefix);
    const marker = MARKERS[key];
    if (marker && !shiftKey) return toggleMarker(value, start, end, marker);
    if (key === 'k' && !shiftKey) return insertLink(value, start, end);
  }
  if (isMod) return null;
  if (key === 'enter' && !shiftKey && start === end) return continueList(value, start);
  if (key === 'tab') return indentLines(value, start, end, shiftKey);
  return null;
}

function toggleMarker(value: string, start: number, end: number, marker: string): TextEdit {
  const text = value.slice(start, end);
  const before = value.slice(0, start);
  const { length } = marker;
  // Two stars are bold text. One of them must not be read as the star of italic text.
  const isBoldOnly = marker === '*' && /(?<!\*)\*\*$/.test(before);
  // Unmarking needs the marker on both sides of the selection. With `**`, the selection 4 to 8 in
  // `a **word** here` becomes 2 to 6.
  return before.endsWith(marker) && value.startsWith(marker, end) && !isBoldOnly
    ? { start: start - length, end: end + length, text, selection: [start - length, end - length] }
    : {
        start,
        end,
        text: `${marker}${text}${marker}`,
        selection: [start + length, end + length],
      };
}

function insertLink(value: string, start: number, end: number): TextEdit {
  const label = value.slice(start, end);
  // The 3 counts the characters `[`, `]` and `(`. In `see this` with `this` selected, the address
  // starts at 4 + 4 + 3 = 11.
  const address = start + label.length + 3;
  return {
    start,
    end,
    text: `[${label}](${ADDRESS})`,
    selection: [address, address + ADDRESS.length],
  };
}

function togglePrefix(value: string, start: number, end: number, wanted: string): TextEdit {
  const line = lineStart(value, start);
  const present = value.slice(line).match(PREFIX)?.[0] ?? '';
  const text = present === wanted ? '' : wanted;
  // Offsets move by the difference in prefix length: in `3) milk`, a caret at 7 goes to 6 when `-
  // ` replaces `3) `. One inside a removed prefix stops at the line start.
  const move = (offset: number) => Math.max(line, offset + text.length - present.length);
  return { start: line, end: line + present.length, text, selection: [move(start), move(end)] };
}

function continueList(value: string, caret: number): TextEdit | null {
  const before = value.slice(0, caret);
  const start = lineStart(value, caret);
  // Only the text before the caret is matched, so Enter in front of a marker continues nothing.
  const match = before.slice(start).match(LIST_MARKER);
  if (!match || isInFence(before)) return null;
  const [marker, blanks, number, delimiter, bullet, box] = match;
  const [line = ''] = value.slice(start).split('\n', 1);
  // Enter on an item without text ends the list by removing its marker. The whole line is looked
  // at, so text behind the caret keeps the item.
  if (!line.slice(marker.length).trim()) return { start, end: caret, text: '' };
  let next = '> ';
  if (number) next = `${Number(number) + 1}${delimiter} `;
  if (bullet) next = `${bullet} ${box ? '[ ] ' : ''}`;
  return { start: caret, end: caret, text: `\n${blanks}${next}` };
}

/**
 * An odd number of fence lines before the caret means that a code block is still open.
 */
function isInFence(before: string): boolean {
  return (before.match(/^[ \t]*(?:```|~~~)/gm) ?? []).length % 2 === 1;
}

function indentLines(value: string, start: number, end: number, isBack: boolean): TextEdit | null {
  const from = lineStart(value, start);
  const nextBreak = value.indexOf('\n', end);
  const to = nextBreak < 0 ? value.length : nextBreak;
  const range = value.slice(from, to);
  // The pattern has no `m` flag, so the first line alone decides whether all selected lines are
  // indented.
  if (!LIST_OR_QUOTE.test(range)) return null;
  const lines = range.split('\n');
  const changed = lines.map((line) => (isBack ? line.replace(/^(?: {1,2}|\t)/, '') : `  ${line}`));
  const text = changed.join('\n');
  const firstChange = (changed[0] ?? '').length - (lines[0] ?? '').length;
  // The start moves with the first line's change, the end with the change of all lines. Indenting
  // two lines moves 3 and 8 to 5 and 12.
  return {
    start: from,
    end: to,
    text,
    selection: [Math.max(from, start + firstChange), end + text.length - range.length],
  };
}

function lineStart(value: string, offset: number): number {
  return value.slice(0, offset).lastIndexOf('\n') + 1;
}
