/** Pasted lists come with every kind of bullet; this makes them Markdown lists. */
export function normalizeBulletText(text: string): string {
  // Cards of outside writers may lack their text.
  if (typeof text !== 'string') return text;
  return text.replace(/\r\n?/g, '\n').split('\n').map(normalizeLine).join('\n');
}

/** A line that divides, or the border of a drawn table. */
const RULE = /^\s*[-－–—•·●▪◦*+_]{3,}\s*$/;

// A doubled bullet is bold text or the dash before a name, and `*word*` is emphasis.
const LIST_LINE =
  /^([ \t\u00a0\u3000]*)(?!(.)\2|\*\S[^*]*\*)[-－–—•·●▪◦*+](?:\s*(\[[ xX]\])\s*|\s+|(?=[^\s\d]))(.*)$/;

function normalizeLine(line: string): string {
  if (RULE.test(line)) return line;
  return line.replace(LIST_LINE, (_, blanks: string, _doubled, box = '', text: string) => {
    const { length } = blanks.replaceAll('\t', '  ');
    // Four blanks would make the line a block of code.
    const indent = ' '.repeat(length > 3 ? 2 : length);
    return `${indent}- ${box}${box && text && ' '}${text}`;
  });
}
