/**
 * Turns pasted lists, which have all kinds of bullets, into Markdown lists. Code and links are left as
 * they are.
 */
export function normalizeBulletText(text: string): string {
  // Cards from programs outside may have no text.
  if (typeof text !== 'string') return text;
  const lines = text
    .replace(/\r\n?/g, '\n')
    // Code and links that span several lines become a single line while the lists are read.
    .replace(CODE_OR_LINK, (part) => part.replaceAll('\n', '\r'))
    .split('\n');
  return lines.map(createLineNormalizer(lines)).join('\n').replaceAll('\r', '\n');
}

const BULLET = '[-－–—•·●▪◦*+]';

/** Any character up to the end of the paragraph, which is an empty line or the next item of a list. */
const LETTER = `(?!\\n[^\\S\\n]*(?:\\n|${BULLET}\\s))[^]`;

const CODE_OR_LINK = new RegExp(
  [
    // Without a closing fence, the rest of the text is code.
    `^(?:[^\\S\\n]|>|${BULLET}|\\d+[.)])*(\`{3,}(?!.*\`)|~{3,})[^]*?(?:\\n[ \\t>]*\\1|(?![^]))`,
    `(?<!\`)(\`+)(?!\`)(?:${LETTER})*?(?<!\`)\\2(?!\`)`,
    `\\[(?:(?![[\\]])${LETTER})*\\]\\((?:(?![()])${LETTER})*\\)`,
  ].join('|'),
  'gm',
);

/** A dividing line, or the border of a table that is drawn with characters. */
const RULE = /^\s*[-－–—•·●▪◦*+_]{3,}\s*$/;

// Not matched are doubled bullets, which are bold text or the dash before a name, emphasis like
// `*word*`, arrows, links like `[x](…)`, and `-v` or `*.txt`.
const ITEM = new RegExp(
  `^([ \\t\\u00a0\\u3000]*)(?:(\\d{1,9}[.)]|[*+](?!\\s*\\[[ xX]\\]))(?=\\s)|(?!(.)\\3|\\*\\S[^*]*\\*)(${BULLET})(?:\\s*(\\[[ xX]\\])(?!\\()\\s*|\\s+|(?<![-*+])(?=[^\\s\\d>])|(?=[^\\s!-~])))([^]*)$`,
);

/**
 * These may mean something: `●` may tell what is urgent, and `—` stands before a name. Within a list, such a sign stands
 * behind the bullet.
 */
const MEANINGFUL = /^[–—●▪◦]/;

/** Returns a function that takes the lines of a text in turn. */
function createLineNormalizer(lines: readonly string[]) {
  const hasList = lines.some((line) => /^[-－•·]\s/.test(line));
  /** The items to which the next line may belong, from the outermost to the innermost. */
  let items: { blanks: number; textStart: number }[] = [];
  let isAfterGap = false;
  /** Whether the line belongs to code, which often has indented lines outside of lists. */
  let isCode = false;

  return (line: string): string => {
    const isIndented = /^(?: {2}|\t)/.test(line);
    if (isCode && isIndented) return line;
    const item = RULE.test(line) ? null : line.match(ITEM);
    const [, written = '', kept, , bullet = '', box = '', text = ''] = item ?? [];
    const isMeaningful = MEANINGFUL.test(line) && !box;
    if (!item || (isMeaningful && !hasList)) {
      const isEmpty = !line.trim();
      if (!isEmpty) isCode = isIndented && !items.length;
      // A line of text that begins further left ends the list, unless it continues the paragraph
      // before.
      if (!isEmpty && (isAfterGap || line.startsWith('#'))) {
        const textStart = line.replaceAll('\t', '    ').search(/\S/);
        items = items.filter((item) => item.textStart <= textStart);
      }
      isAfterGap = isEmpty;
      return line;
    }
    const blanks = written.replaceAll('\t', '  ').length;
    items = items.filter((item) => item.blanks + 2 <= blanks);
    const start = items.at(-1)?.textStart ?? 0;
    // Markdown reads an item that is indented by four more spaces as a block of code.
    const indent = blanks > start + 3 ? start + 2 : Math.max(blanks, start);
    // A plus may stand beside a minus, and a star before a footnote.
    const marker = kept ?? (!box && /[*+]/.test(bullet) ? bullet : '-');
    items.push({ blanks, textStart: indent + marker.length + 1 });
    isAfterGap = false;
    isCode = false;
    const sign = isMeaningful ? ` ${bullet}` : '';
    const rest = kept ? text : `${sign} ${box}${box && text && ' '}${text}`;
    return ' '.repeat(indent) + marker + rest;
  };
}
