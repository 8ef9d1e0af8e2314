import type { BlockTypes } from '~/editor/core/block_types.ts';
import type { Node } from '~/editor/core/node.ts';
import { blocksIn, formsOf, rowsOf } from './written_forms.ts';

/** The words alone, a line for each block that has some. */
export const plainTextOf = (nodes: readonly Node[], types: BlockTypes): string =>
  nodes.flatMap((node) => linesOf(node, types)).join('\n');

/** The same as people write it in a mail or a chat: with the signs of its lists, and what stands beneath an item further in. */
export const listedTextOf = (nodes: readonly Node[], types: BlockTypes): string =>
  nodes.flatMap((node) => linesOf(node, types, signOf)).join('\n');

const signKey = 'plainSign';

/** Keeps a list sign with an item's copy, as a number depends on the item's place. Empty for a part of an item. */
export function setSign(copy: Node, sign: string): void {
  copy.extraInfo = { ...copy.extraInfo, [signKey]: sign };
}

const signOf = ({ extraInfo }: Node): string | undefined => extraInfo?.[signKey] as string | undefined;

function linesOf(node: Node, types: BlockTypes, signFor?: (node: Node) => string | undefined): string[] {
  const rows = rowsOf(node, types);
  if (rows) {
    const inOneLine = (blocks: readonly Node[]) =>
      blocks
        .flatMap((block) => linesOf(block, types, signFor))
        .join('\n')
        // A cell of a spreadsheet takes neither tabs nor line breaks.
        .replace(/[\t\n]\s*/g, ' ');
    return rows.map((cells) => cells.map((cell) => inOneLine(blocksIn(cell))).join('\t'));
  }
  const text = node.delta && types.inWords(node.delta).toPlainText();
  const own = formsOf(types, node).toPlainText?.(node) ?? text;
  const beneath = node.children.flatMap((child) => linesOf(child, types, signFor));
  const sign = signFor?.(node);
  if (sign === undefined) return [...(own === null ? [] : [own]), ...beneath];
  return [[sign, own].filter(Boolean).join(' '), ...beneath.map((line) => line.replace(/^(?=.)/gm, '    '))];
}
