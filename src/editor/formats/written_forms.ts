import type { WrittenForms } from '~/editor/core/block_type.ts';
import type { BlockTypes } from '~/editor/core/block_types.ts';
import type { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';

/** How the block is written, as its record says. */
export const formsOf = (types: BlockTypes, { type }: Node): WrittenForms => types.named(type) ?? {};

/** A cell of a table, or what it reads where the table is none of blocks. */
type WrittenCell = Node | string | null;
export type WrittenRows = readonly (readonly WrittenCell[])[];

/** The rows of a block that is written as a table; undefined for any other. */
export const rowsOf = (node: Node, types: BlockTypes): WrittenRows | undefined =>
  types.named(node.type)?.grid?.rowsOf(node) ?? formsOf(types, node).toRows?.(node);

export const blocksIn = (cell: WrittenCell): readonly Node[] =>
  typeof cell === 'string' ? [paragraphNode({ text: cell })] : (cell?.children ?? []);

/** Reads all that the blocks show from elsewhere. Answers with what the person has to know of it. */
export async function readForms(
  nodes: readonly Node[],
  types: BlockTypes,
  signal?: AbortSignal,
): Promise<Set<string>> {
  const told = new Set<string>();
  const read = async (node: Node): Promise<void> => {
    const sentence = await formsOf(types, node).readForms?.(node, signal);
    if (sentence !== undefined) told.add(sentence);
    await Promise.all(node.children.map(read));
  };
  await Promise.all(nodes.map(read));
  return told;
}
