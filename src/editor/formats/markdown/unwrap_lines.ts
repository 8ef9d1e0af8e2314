import type { Nodes } from 'mdast';

/** Programs wrap lines somewhere between these. */
const [narrowest, widest] = [60, 120];

/**
 * Joins the lines of a text that some program has wrapped, as the next word would not have fitted. Any other line ends
 * where its writer wanted it to, as in an address or a poem.
 */
export function unwrapLines(text: Nodes, lines: readonly string[]): void {
  const width = Math.max(...lines.map(({ length }) => length));
  const isWrapped = (index: number): boolean => {
    const [line = '', next = ''] = lines.slice(index, index + 2);
    const word = next.trimStart().split(' ', 1)[0]!;
    return width >= narrowest && width <= widest && line.length + 1 + word.length > width;
  };
  const read = (node: Nodes): void => {
    if (node.type === 'inlineCode') node.value = node.value.replaceAll('\n', ' ');
    else if (node.type === 'text') {
      let index = node.position!.start.line - text.position!.start.line;
      node.value = node.value.replaceAll('\n', () => (isWrapped(index++) ? ' ' : '\n'));
    } else if ('children' in node) node.children.forEach(read);
  };
  read(text);
}
