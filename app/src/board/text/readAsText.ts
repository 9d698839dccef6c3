type Code = number | null;
type Effects = Record<'enter' | 'exit', (type: string) => void> & { consume: (code: Code) => void };

/**
 * Lets the parser of Markdown take more signs as they were written, since most people never meant to
 * write Markdown.
 */
export function readAsText(this: unknown) {
  const data = (this as { data: () => { micromarkExtensions?: object[] } }).data();
  data.micromarkExtensions?.push({ disable: { null: SWITCHED_OFF }, text: AS_WRITTEN });
}

/**
 * HTML, headings above a line of dashes, which mostly divides notes, and footnotes, whose links would only
 * work once in a page.
 */
const SWITCHED_OFF = [
  'setextUnderline',
  'htmlFlow',
  'htmlText',
  'gfmFootnoteDefinition',
  'gfmFootnoteCall',
  'gfmPotentialFootnoteCall',
];

/**
 * The parser would leave out the blanks behind the end of a line, which indent code, and the backslashes
 * and entities that passwords and paths may contain.
 */
const AS_WRITTEN = {
  // The line ends of Macintosh, Unix and Windows, as the parser calls them.
  [-5]: readAs('lineEnding'),
  [-4]: readAs('lineEnding'),
  [-3]: readAs('lineEnding'),
  ['&'.charCodeAt(0)]: readAs('data'),
  ['\\'.charCodeAt(0)]: readAs('data'),
};

function readAs(type: string) {
  const tokenize = (effects: Effects, next: unknown) => (code: Code) => {
    effects.enter(type);
    effects.consume(code);
    effects.exit(type);
    return next;
  };
  return { name: type, tokenize };
}
