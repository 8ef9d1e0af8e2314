import type { Node } from '~/editor/core/node.ts';
import type { PlacedTablePB } from '~proto/document_pb.ts';
import { viewIdOf } from '../blocks/database_view/database_view.ts';

// A table belongs to the text that shows it, and only the core sees all texts. So a block that comes into one may get
// another table than it names: a copy, while the old place still shows it. The nodes stay the same through undo and
// redo, and keep what they got.

const waiting = new WeakSet<Node>();
const makers = new WeakSet<Node>();

export const showsTable = (node: Node): boolean => viewIdOf(node) !== '';

/** Whether the block names its own table by now. Before that, somebody would write in that of another text. */
export const hasItsTable = (node: Node): boolean => makers.has(node) || !waiting.has(node);

/** Whether the table was made for this block. When the block's insertion is undone, such a table goes, too. */
export const isMaker = (node: Node): boolean => makers.has(node);

/** Says that the table was made for this block. */
export const noteMaker = (node: Node): void => void makers.add(node);

/**
 * Lets new blocks wait for the core. One that stands for another with the same table, as when a line above it is
 * split, has that already: nothing flickers.
 */
export function awaitTables(arrived: readonly Node[], gone: readonly Node[]): void {
  const known = new Set(gone.filter(hasItsTable).map(viewIdOf));
  for (const node of arrived) if (!known.delete(viewIdOf(node))) waiting.add(node);
}

/** Gives new blocks the tables that the core has found for them. */
export function receiveTables(nodes: readonly Node[], placed: readonly PlacedTablePB[]): void {
  for (const node of new Set(nodes)) {
    const table = placed.find(({ blockId }) => blockId === node.id);
    if (table?.isCopy) makers.add(node);
    waiting.delete(node);
    node.updateAttributes(table ? { parent_id: table.parentId, view_id: table.viewId } : {});
  }
}
