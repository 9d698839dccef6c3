/**
 * Pasted lists come with every kind of bullet; this makes them Markdown lists. Code and links stay as they
 * were written.
 */
export function normalizeBulletText(text: string): string {
  // Cards of outside writers may lack their text.
  if (typeof text !== 'string') return text;
  return (
    text
      .replace(/\r\n?/g, '\n')
      // What goes on over several lines counts as a part of its first one.
      .replace(CODE_OR_LINK, (part) => part.replaceAll('\n', '\r'))
      .split('\n')
      .map(createLineNormalizer())
      .join('\n')
      .replaceAll('\r', '\n')
  );
}

const BULLET = '[-－–—•·●▪◦*+]';

/** A letter of a paragraph, which ends at an empty line and at the next item of a list. */
const LETTER = `(?!\\n[^\\S\\n]*(?:\\n|${BULLET}\\s))[^]`;

const CODE_OR_LINK = new RegExp(
  [
    // Without a second fence, all that follows is code.
    `^(?:[^\\S\\n]|>|${BULLET}|\\d+[.)])*(\`{3,}(?!.*\`)|~{3,})[^]*?(?:\\n[ \\t>]*\\1|(?![^]))`,
    `(?<!\`)(\`+)(?!\`)(?:${LETTER})*?(?<!\`)\\2(?!\`)`,
    `\\[(?:(?![[\\]])${LETTER})*\\]\\((?:(?![()])${LETTER})*\\)`,
  ].join('|'),
  'gm',
);

/** A line that divides, or the border of a drawn table. */
const RULE = /^\s*[-－–—•·●▪◦*+_]{3,}\s*$/;

// A doubled bullet is bold text or the dash before a name, `*word*` is emphasis, and `[x](…)` a link.
const ITEM = new RegExp(
  `^([ \\t\\u00a0\\u3000]*)(?:(\\d{1,9}[.)])(?=\\s)|(?!(.)\\3|\\*\\S[^*]*\\*)${BULLET}(?:\\s*(\\[[ xX]\\])(?!\\()\\s*|\\s+|(?=[^\\s\\d])))([^]*)$`,
);

/** Takes the lines of a text in their order. */
function createLineNormalizer() {
  /** What the next line may be a part of, from the outermost item on. */
  let items: { blanks: number; textStart: number }[] = [];
  let isAfterGap = false;

  return (line: string): string => {
    const item = RULE.test(line) ? null : line.match(ITEM);
    if (!item) {
      const isEmpty = !line.trim();
      // Text further left ends a list, unless it goes on with the sentence before.
      if (!isEmpty && (isAfterGap || line.startsWith('#'))) {
        const textStart = line.replaceAll('\t', '    ').search(/\S/);
        items = items.filter((item) => item.textStart <= textStart);
      }
      isAfterGap = isEmpty;
      return line;
    }
    const [, written = '', number, , box = '', text = ''] = item;
    const blanks = written.replaceAll('\t', '  ').length;
    items = items.filter((item) => item.blanks + 2 <= blanks);
    const start = items.at(-1)?.textStart ?? 0;
    // Markdown takes an item that stands four blanks further right for a block of code.
    const indent = blanks > start + 3 ? start + 2 : Math.max(blanks, start);
    const marker = number ?? '-';
    items.push({ blanks, textStart: indent + marker.length + 1 });
    isAfterGap = false;
    const rest = number ? text : ` ${box}${box && text && ' '}${text}`;
    return ' '.repeat(indent) + marker + rest;
  };
}
