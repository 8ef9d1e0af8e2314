/*
 * Reads the stored blocks and texts of one document and packs them into one encoded message. Rows
 * arrive in order of `place`. A first pass fills the maps of blocks, children lists and texts; a
 * second hangs each block into its parent's list.
 */
import { DocumentDataPBSchema } from '~proto/document_pb.ts';
import { Encoded } from '../engine/encoded.ts';
import { writeMessage } from '../engine/message_writer.ts';
import type { Store } from '../store/store.ts';
import type { Document } from './block_actions.ts';
import { textInData } from './block_data.ts';

interface StoredBlock {
  id: string;
  parentId: string | null;
  type: string;
  data: string;
  childrenId: string;
  textId: string | null;
}

/** A whole document, as an encoded `DocumentDataPB`. */
export function readDocument(store: Store, { id: documentId, pageId }: Document): Encoded {
  // In their order, so that each list of children grows in its own.
  const stored = store.rows<StoredBlock>(
    `SELECT id, parent_id AS parentId, type, data, children_id AS childrenId, text_id AS textId
     FROM blocks WHERE document_id = ? ORDER BY place`,
    documentId,
  );
  const texts = new Map(
    store
      .rows<{ id: string; text: string }>('SELECT id, text FROM texts WHERE document_id = ?', documentId)
      .map(({ id, text }) => [id, text]),
  );

  const blocks = new Map<string, { childrenId: string }>();
  const childrenMap = new Map<string, { children: string[] }>();
  const textMap = new Map<string, string>();
  for (const { id, parentId, type, data, childrenId, textId } of stored) {
    const block = {
      id,
      ty: type,
      data,
      parentId: parentId ?? '',
      // The editor draws these ids at random, and two lists must never become one.
      childrenId: childrenMap.has(childrenId) ? id : childrenId,
      externalId: textId ?? undefined,
      externalType: textId ? 'text' : undefined,
    };
    blocks.set(id, block);
    // Also a block without children gets a list, so the second pass can push without a check.
    childrenMap.set(block.childrenId, { children: [] });
    // Text in the block's own data wins over the row in `texts`. With neither, the text is an
    // empty delta.
    if (textId) textMap.set(textId, textInData(data) ?? texts.get(textId) ?? '[]');
  }
  // Needs its own pass, as a child's row may come before its parent's. Each `parentId` must name a
  // block of this document.
  for (const { id, parentId } of stored) {
    if (parentId !== null) childrenMap.get(blocks.get(parentId)!.childrenId)!.children.push(id);
  }
  return new Encoded(writeMessage(DocumentDataPBSchema, { pageId, blocks, meta: { childrenMap, textMap } }));
}
