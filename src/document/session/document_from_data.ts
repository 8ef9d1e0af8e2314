import { copyAttributes } from '~/editor/core/attributes.ts';
import { Document } from '~/editor/core/document.ts';
import { Node } from '~/editor/core/node.ts';
import type { BlockPB, DocumentDataPB, MetaPB } from '~proto/document_pb.ts';
import { keepTextId } from './block_actions.ts';

/**
 * The tree of a stored document, which comes as a flat set of blocks with two tables: the children of
 * each, and the texts. Throws when it can't be read; nothing partial is ever shown as the whole.
 */
export function documentFromData({ pageId, blocks, meta }: DocumentDataPB): Document {
  const root = blocks[pageId];
  if (!root) throw new TypeError('The document has no page block');
  return new Document(nodeOf(root, blocks, meta));
}

/** A block that contains itself runs out of stack here, which also counts as unreadable. */
function nodeOf(block: BlockPB, blocks: DocumentDataPB['blocks'], meta: MetaPB | undefined): Node {
  const children: Node[] = [];
  for (const id of meta?.childrenMap[block.childrenId]?.children ?? []) {
    const child = blocks[id];
    if (child) children.push(nodeOf(child, blocks, meta));
  }
  const node = new Node({ type: block.ty, id: block.id, attributes: attributesOf(block, meta), children });
  if (block.externalId) keepTextId(node, block.externalId);
  return node;
}

function attributesOf({ ty, data, externalId, externalType }: BlockPB, meta: MetaPB | undefined) {
  const stored: unknown = JSON.parse(data);
  if (typeof stored !== 'object' || stored === null || Array.isArray(stored)) {
    throw new TypeError("The data of a block isn't an object");
  }
  const attributes = copyAttributes(stored as Record<string, unknown>);
  if (attributes.delta == null) {
    const text = externalId && externalType === 'text' ? meta?.textMap[externalId] : undefined;
    if (text !== undefined) attributes.delta = JSON.parse(text);
    else if (ty === 'paragraph') attributes.delta = [];
  }
  return attributes;
}
