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

/** Shows the words and numbers of a note that Markdown hides, since most people never meant to write Markdown. */
export function showHiddenWords() {
  return (text: Node, file: unknown) => {
    const nodes = listNodes(text);
    const links = nodes.filter(({ type }) => type.endsWith('Reference'));
    const used = new Set(links.map(({ identifier }) => identifier));
    for (const node of nodes) {
      const { type, url, lang, meta, value, children = [] } = node;
      // `[Anna]: yes` is a definition like `[1]: https://a.example`.
      if (type === 'definition' && !used.has(node.identifier)) {
        const value = readWritten(node, file);
        Object.assign(node, { type: 'paragraph', children: [{ type: 'text', value }] });
      }
      if (type === 'code' && (meta || !value)) {
        node.value = [[lang, meta].filter(Boolean).join(' '), value].filter(Boolean).join('\n');
      }
      if (type === 'link' && !children.length) node.children = [{ type: 'text', value: url }];
      if (type === 'list' && node.ordered) keepNumbers(children, file);
      // The renderer leaves out cells for which the first row has no column.
      if (type === 'table') {
        const width = Math.max(...children.map((row) => row.children?.length ?? 0));
        node.align = Array.from({ length: width }, (_, column) => node.align?.[column] ?? null);
      }
    }
  };
}

/** Markdown would count on from the first number, as is meant where all are equal. */
function keepNumbers(items: readonly Node[], file: unknown) {
  const numbers = items.map((item) => Number.parseInt(readWritten(item, file), 10));
  if (numbers.every((number) => number === numbers[0])) return;
  for (const [place, item] of items.entries()) {
    item.data = { hProperties: { value: numbers[place] } };
  }
}

const readWritten = ({ position }: Node, file: unknown) =>
  String(file).slice(position?.start.offset, position?.end.offset);

function listNodes(node: Node): Node[] {
  return [node, ...(node.children ?? []).flatMap(listNodes)];
}
