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
  /** Attributes for the element that shows the node. */
  data?: { hProperties?: Record<string, unknown> };
  position?: { start: { offset?: number }; end: { offset?: number } };
};
type Change = (node: Node, source: string) => void;

/**
 * Shows the words, numbers and signs of a note that Markdown hides, since most people never meant to write Markdown.
 */
export function showHiddenWords() {
  return (text: Node, file: unknown) => {
    const source = String(file);
    const nodes = listNodes(text);
    const links = nodes.filter(({ type }) => type.endsWith('Reference'));
    const used = new Set(links.map(({ identifier }) => identifier));
    for (const node of nodes) {
      // `[Anna]: yes` is a definition like `[1]: https://a.example`.
      if (node.type === 'definition' && !used.has(node.identifier)) becomeParagraph(node, source);
      CHANGES[node.type]?.(node, source);
    }
  };
}

/** `[Anna](mother)` holds no address. */
const showWithoutAddress: Change = (node, source) => {
  if (!/[/:#]|\.\w/.test(node.url ?? '')) becomeText(node, source);
};

/** The signs in `5*3*2`, `__init__.py` and "Don`t" stand for themselves. */
const showWithinName: Change = (node, source) => {
  const { start, end } = node.position ?? {};
  const isAfterLetter = /[a-z\d/\\]$/i.test(source.slice((start?.offset ?? 0) - 1, start?.offset));
  const isBeforeLetter = /^(?:[a-z\d/\\^]|\.\w)/i.test(
    source.slice(end?.offset, (end?.offset ?? 0) + 2),
  );
  const written = readWritten(node, source);
  const isName = /^__[a-z\d_]+__$/.test(written);
  // Such signs belong to different passwords or smileys.
  const isTorn = node.type !== 'strong' && written.includes('\n');
  if (isName || isTorn || isAfterLetter || isBeforeLetter) becomeText(node, source);
};

const CHANGES: Record<string, Change> = {
  /** `>500 €` means more than that. */
  blockquote(node, source) {
    if (/^>\s*[\d$€£¥]/.test(readWritten(node, source))) becomeParagraph(node, source);
  },
  /** `# of guests` means their number. */
  heading(node, source) {
    if (/^#\s+of\s/.test(readWritten(node, source))) becomeParagraph(node, source);
  },
  image: showWithoutAddress,
  emphasis: showWithinName,
  strong: showWithinName,
  inlineCode: showWithinName,
  link(node, source) {
    showWithoutAddress(node, source);
    if (node.children?.length === 0) node.children = [{ type: 'text', value: node.url }];
  },
  code(node) {
    const { lang, meta, value } = node;
    if (value && !meta) return;
    node.value = [[lang, meta].filter(Boolean).join(' '), value].filter(Boolean).join('\n');
  },
  /** A backslash at the end of a line may belong to a path. */
  break(node, source) {
    if (readWritten(node, source).startsWith('\\')) becomeText(node, source);
  },
  /** Markdown leaves out a backslash before any sign. Few people mean that, except before a star or backtick. */
  text(node, source) {
    if (!node.position) return;
    const written = readWritten(node, source);
    if (written.replace(ESCAPED, '$1') === node.value) {
      node.value = written.replace(/\\([*`])/g, '$1');
    }
  },
  list(node, source) {
    if (node.ordered) keepNumbers(node.children ?? [], source);
    // Such a list tells what speaks for something, beside another one with what speaks against it.
    if (!readWritten(node, source).startsWith('+')) return;
    node.data = { hProperties: { style: 'list-style-type: "+ "' } };
  },
  /** The renderer leaves out cells for which the first row has no column. */
  table(node) {
    const width = Math.max(...(node.children ?? []).map((row) => row.children?.length ?? 0));
    node.align = Array.from({ length: width }, (_, column) => node.align?.[column] ?? null);
  },
};

const ESCAPED = /\\([!-/:-@[-`{-~])/g;
/** Markdown would count on from the first number, as is meant where all are equal. */
function keepNumbers(items: readonly Node[], source: string) {
  const numbers = items.map((item) => Number.parseInt(readWritten(item, source), 10));
  if (numbers.every((number) => number === numbers[0])) return;
  for (const [place, item] of items.entries()) {
    item.data = { hProperties: { value: numbers[place] } };
  }
}

const becomeParagraph: Change = (node, source) => {
  const value = readWritten(node, source);
  Object.assign(node, { type: 'paragraph', children: [{ type: 'text', value }] });
};

const becomeText: Change = (node, source) =>
  Object.assign(node, { type: 'text', value: readWritten(node, source), children: undefined });

const readWritten = ({ position }: Node, source: string) =>
  source.slice(position?.start.offset, position?.end.offset);

function listNodes(node: Node): Node[] {
  return [node, ...(node.children ?? []).flatMap(listNodes)];
}
