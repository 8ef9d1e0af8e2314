import type { Unsaved } from '~/bridge/unsaved/unsaved.ts';
import type { Attributes } from '~/editor/core/attributes.ts';
import type { Document } from '~/editor/core/document.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import type { BlockChanges } from './block_actions.ts';

/** The changes of a document that aren't stored when its page goes, for the next start to take up. */
export interface UnsavedDocument extends Unsaved {
  readonly kind: 'document';
  readonly documentId: string;
  /** Those that are there, in the document's order, and then those that are gone. */
  readonly blocks: readonly UnsavedBlock[];
}

export interface UnsavedBlock {
  readonly id: string;
  readonly type: string;
  /** Null when it is gone. */
  readonly attributes: Attributes | null;
  /** What the store may have of it, as far as the page knows. Null: it may not be there yet. */
  readonly from: readonly (Attributes | null)[];
  /** Where it was put; absent for a block that is where it was. */
  readonly place?: { readonly parentId: string; readonly previousId?: string | undefined };
}

/** `changes` are those on their way and those that wait behind them. */
export function describeUnsaved(
  documentId: string,
  document: Document,
  changes: readonly BlockChanges[],
): UnsavedDocument {
  const changed = new Map<string, { type: string; from: (Attributes | null)[]; isPlaced: boolean }>();
  for (const { before } of changes) {
    for (const [id, { node, attributes, isPlaced }] of before) {
      const known = changed.get(id);
      changed.set(id, {
        type: node.type,
        from: [...(known?.from ?? []), attributes],
        isPlaced: isPlaced || known?.isPlaced === true,
      });
    }
  }
  const blocks: UnsavedBlock[] = [];
  for (const { id, type, attributes, parent, previous } of nodesBetween(document.root)) {
    const block = changed.get(id);
    if (!block) continue;
    changed.delete(id);
    const place = block.isPlaced && parent ? { parentId: parent.id, previousId: previous?.id } : undefined;
    blocks.push({ id, type, attributes, from: block.from, place });
  }
  for (const [id, { type, from }] of changed) blocks.push({ id, type, attributes: null, from });
  return { kind: 'document', documentId, blocks };
}
