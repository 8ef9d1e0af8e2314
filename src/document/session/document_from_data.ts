import { Document } from '~/editor/core/document.ts';
import { Node } from '~/editor/core/node.ts';
import { isStoredBlock, readStoredBlock, storedTextOf } from '~/editor/formats/stored_block.ts';
import type { BlockPB, DocumentDataPB, MetaPB } from '~proto/document_pb.ts';
import { keepTextId } from './block_actions.ts';
import { unreadable, unreadableNode } from './unreadable_block.ts';

/** What lies deeper stays in the store: an endless chain of blocks would be too much for any editor. */
const deepestLevel = 1000;

/**
 * The tree of a stored document, which comes as a flat set of blocks with two tables: the children of each, and the
 * texts. Anybody may have written it. Each block gets one place, the highest of those that name it, and one that
 * can't be read is kept as it is. Throws only when there is no page at all.
 */
export function documentFromData({ pageId, blocks, meta }: DocumentDataPB): Document {
  const page = blocks[pageId];
  if (!isStoredBlock(page)) throw new TypeError('The document has no page block');
  const root = new Node({ type: page.ty, id: pageId, attributes: readStoredBlock(page, meta) ?? {} });
  const placed = new Set([pageId]);
  let level = [{ node: root, block: page }];
  for (let depth = 0; level.length > 0 && depth < deepestLevel; depth++) {
    const next: typeof level = [];
    for (const { node, block } of level) {
      const first = next.length;
      for (const id of meta?.childrenMap[block.childrenId]?.children ?? []) {
        const child = blocks[id];
        if (!isStoredBlock(child) || placed.has(id)) continue;
        placed.add(id);
        next.push({ node: nodeOf(id, child, meta), block: child });
      }
      if (next.length > first) node.insertAll(next.slice(first).map((child) => child.node));
    }
    level = next;
  }
  return new Document(root);
}

function nodeOf(id: string, block: BlockPB, meta: MetaPB | undefined): Node {
  const { ty, data, externalId } = block;
  // The next edit would lose what can't be read.
  const attributes = ty === unreadable ? null : readStoredBlock(block, meta);
  if (!attributes) return unreadableNode(id, { ty, data, text: storedTextOf(block, meta) });
  const node = new Node({ type: ty, id, attributes });
  if (externalId) keepTextId(node, externalId);
  return node;
}
