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
  position?: { start: { offset?: number }; end: { offset?: number } };
};

/** Shows the words of a note that Markdown hides, since most people never meant to write Markdown. */
export function showHiddenWords() {
  return (text: Node, file: unknown) => {
    const nodes = listNodes(text);
    const links = nodes.filter(({ type }) => type.endsWith('Reference'));
    const used = new Set(links.map(({ identifier }) => identifier));
    for (const node of nodes) {
      const { type, url, lang, meta, value, children = [], position } = node;
      // `[Anna]: yes` is a definition like `[1]: https://a.example`.
      if (type === 'definition' && !used.has(node.identifier)) {
        const written = String(file).slice(position?.start.offset, position?.end.offset);
        Object.assign(node, { type: 'paragraph', children: [{ type: 'text', value: written }] });
      }
      if (type === 'code' && (meta || !value)) {
        node.value = [[lang, meta].filter(Boolean).join(' '), value].filter(Boolean).join('\n');
      }
      if (type === 'link' && !children.length) node.children = [{ type: 'text', value: url }];
      // The renderer leaves out cells for which the first row has no column.
      if (type === 'table') {
        const width = Math.max(...children.map((row) => row.children?.length ?? 0));
        node.align = Array.from({ length: width }, (_, column) => node.align?.[column] ?? null);
      }
    }
  };
}

function listNodes(node: Node): Node[] {
  return [node, ...(node.children ?? []).flatMap(listNodes)];
}
