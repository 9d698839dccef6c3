type Node = {
  type: string;
  children?: Node[];
  value?: string;
  /** The name of a definition, which the links that use it repeat. */
  identifier?: string;
  /** The address of a link. */
  url?: string;
  /** What stands behind the ``` of a code block: the first word, and the others. */
  lang?: string | null;
  meta?: string | null;
  /** One entry for each column of a table. */
  align?: (string | null)[];
  /** Whether the items of a list have numbers. */
  ordered?: boolean | null;
  /** Whether the texts in a list become paragraphs, which show all blanks. */
  spread?: boolean | null;
  /** Attributes for the element that shows the node. */
  data?: { hProperties?: Record<string, unknown> };
  position?: { start: Point; end: Point };
};
type Point = { offset?: number; column: number };
type Change = (node: Node, source: string) => void;

/**
 * Shows the words, numbers and signs of a note that Markdown hides, since most people never meant to write Markdown.
 */
export function showHiddenWords() {
  return (text: Node, file: unknown) => {
    const source = String(file);
    for (const node of text.children ?? []) showIndent(node, source);
    showMarksInWords(text, source);
    const nodes = listNodes(text);
    const links = nodes.filter(({ type }) => type.endsWith('Reference'));
    const used = new Set(links.map(({ identifier }) => identifier));
    for (const node of nodes) {
      // `[Anna]: yes` is a definition like `[1]: https://a.example`.
      if (node.type === 'definition' && !used.has(node.identifier)) {
        becomeParagraph(node, readWritten(node, source));
      }
      CHANGES[node.type]?.(node, source);
    }
  };
}

/** Markdown leaves out the blanks before the first line of a paragraph. */
const showIndent: Change = ({ type, position, children }, source) => {
  if (type !== 'paragraph' || !position) return;
  const { offset = 0, column } = position.start;
  children?.unshift(createText(source.slice(offset - column + 1, offset)));
};

/** How many signs stand on each side of a marked text. */
const MARKS: Record<string, number> = { emphasis: 1, inlineCode: 1, strong: 2, delete: 2 };

/** The marks in `5*3*2`, `__init__.py`, "Don`t" and most passwords stand for themselves. */
function showMarksInWords(parent: Node, source: string) {
  const { children = [] } = parent;
  const from = children[0]?.position?.start.offset;
  const to = children.at(-1)?.position?.end.offset;
  for (let place = 0; place < children.length; place += 1) {
    const node = children[place] as Node;
    const length = MARKS[node.type];
    const written = readWritten(node, source);
    const before = source.slice(from, node.position?.start.offset);
    const after = source.slice(node.position?.end.offset, to);
    if (!length || isMark(written, before, after)) showMarksInWords(node, source);
    else if (node.children) {
      const mark = createText(written.slice(0, length));
      // What stands between the marks is looked at next.
      children.splice(place, 1, mark, ...node.children, mark);
    } else becomeText(node, source);
  }
}

function isMark(written: string, before: string, after: string): boolean {
  if (/^(?:\*\*|~~|__)/.test(written)) {
    const isName = /^__[a-z\d_]+__$/.test(written);
    return !isName && !/[\w/\\]$/.test(before) && !/^[\w/\\]/.test(after);
  }
  // As in `*_*` and `/* a */ b /* c */`.
  if (/^[*_](?:[/)\]}]|[^\p{L}\p{N}]*$)/u.test(written)) return false;
  // Passwords hold many single marks, and two of them on different lines belong to different ones.
  return !written.includes('\n') && WORD_START.test(before) && WORD_END.test(after);
}

/** Letters of other scripts than Latin count as the end of a word, since Chinese has no blanks. */
const WORD_START = /(?:^|[^!-~])["'([{]*$/;
const WORD_END = /^[)\]}"'.,:;!?]*(?:$|[^!-~])/;

/** `[Anna](mother)` holds no address. */
const showWithoutAddress: Change = (node, source) => {
  if (!/[/:#]|\.\w/.test(node.url ?? '')) becomeText(node, source);
};

const CHANGES: Record<string, Change> = {
  /** `>500 €` means more than that, `>:(` is a face, and `>xK7&` a password. */
  blockquote(node, source) {
    const written = readWritten(node, source);
    const [mark] = written.match(/^>(?:\s*(?=[\d$€£¥])|(?=[_:;.=<]|\S+(?:$|\n(?!\s*>))))/) ?? [];
    if (!mark) return;
    const [first, ...others] = node.children ?? [];
    const isOneLine = first?.type === 'paragraph' && !others.length && !/\n\s*>/.test(written);
    if (isOneLine) becomeParagraph(node, mark, first.children);
    else becomeParagraph(node, written);
  },
  /** `# of guests` means their number. */
  heading(node, source) {
    if (!/^#\s+of\s/.test(readWritten(node, source))) return;
    becomeParagraph(node, '# ', node.children);
  },
  image: showWithoutAddress,
  link(node, source) {
    showWithoutAddress(node, source);
    const written = readWritten(node, source);
    if (node.children?.length === 0) node.children = [createText(node.url)];
    else if (/^<(?!https?:)/.test(written)) node.children = [createText(written)];
  },
  code(node, source) {
    const { lang, meta, value = '' } = node;
    // Indented code was mostly pasted from a program, of which other lines are paragraphs.
    if (/^\s/.test(readWritten(node, source))) {
      return becomeParagraph(node, value.replace(/^(?=.)/gm, '    '));
    }
    if (value && !meta) return;
    node.value = [[lang, meta].filter(Boolean).join(' '), value].filter(Boolean).join('\n');
  },
  list(node, source) {
    node.spread ||= node.children?.some(holdsBlanks);
    if (node.ordered) keepNumbers(node.children ?? [], source);
    const [sign] = readWritten(node, source);
    // A plus tells what speaks for something, beside a minus, and a single star marks a footnote.
    if (sign !== '+' && (sign !== '*' || node.children?.length !== 1)) return;
    node.data = { hProperties: { style: `list-style-type: "${sign} "` } };
  },
  /** The renderer leaves out cells for which the first row has no column. */
  table(node) {
    const width = Math.max(...(node.children ?? []).map((row) => row.children?.length ?? 0));
    node.align = Array.from({ length: width }, (_, column) => node.align?.[column] ?? null);
  },
};

/** Markdown would count on from the first number, as is meant where all are equal. */
function keepNumbers(items: readonly Node[], source: string) {
  const numbers = items.map((item) => Number.parseInt(readWritten(item, source), 10));
  if (numbers.every((number) => number === numbers[0])) return;
  for (const [place, item] of items.entries()) {
    item.data = { hProperties: { value: numbers[place] } };
  }
}

/** Whether the text of an item has columns or indented lines. */
const holdsBlanks = ({ children }: Node) =>
  children?.[0]?.children?.some(({ value = '' }) => /\n | {2}|\t/.test(value));

const createText = (value = ''): Node => ({ type: 'text', value });

function becomeParagraph(node: Node, text: string, others: readonly Node[] = []) {
  Object.assign(node, { type: 'paragraph', children: [createText(text), ...others] });
}

const becomeText: Change = (node, source) =>
  Object.assign(node, { type: 'text', value: readWritten(node, source), children: undefined });

const readWritten = ({ position }: Node, source: string) =>
  position ? source.slice(position.start.offset, position.end.offset) : '';

function listNodes(node: Node): Node[] {
  return [node, ...(node.children ?? []).flatMap(listNodes)];
}
