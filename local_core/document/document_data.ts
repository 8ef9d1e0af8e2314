import type { MessageInitShape } from '@bufbuild/protobuf';
import type { BlockPB, ChildrenPB, DocumentDataPBSchema } from '~proto/document_pb.ts';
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

/** A whole document. */
export function readDocument(
  store: Store,
  document: Document,
): MessageInitShape<typeof DocumentDataPBSchema> {
  // In their order, so that each list of children grows in its own.
  const stored = store.rows<StoredBlock>(
    `SELECT id, parent_id AS parentId, type, data, children_id AS childrenId, text_id AS textId
     FROM blocks WHERE document_id = ? ORDER BY place`,
    document.id,
  );
  const texts = new Map(
    store
      .rows<{ id: string; text: string }>('SELECT id, text FROM texts WHERE document_id = ?', document.id)
      .map(({ id, text }) => [id, text]),
  );

  const blocks = table<Init<BlockPB>>();
  const childrenMap = table<Init<ChildrenPB> & { children: string[] }>();
  const textMap = table<string>();
  const childrenOf = new Map<string, string[]>();

  for (const { id, parentId, type, data, childrenId, textId } of stored) {
    // The editor draws these ids at random, and two lists must never become one.
    const listId = childrenId in childrenMap ? id : childrenId;
    const children: string[] = [];
    childrenMap[listId] = { children };
    childrenOf.set(id, children);
    blocks[id] = {
      id,
      ty: type,
      data,
      parentId: parentId ?? '',
      childrenId: listId,
      externalId: textId ?? undefined,
      externalType: textId ? 'text' : undefined,
    };
    if (textId) textMap[textId] = textInData(data) ?? texts.get(textId) ?? '[]';
  }
  for (const { id, parentId } of stored) if (parentId !== null) childrenOf.get(parentId)!.push(id);
  return { pageId: document.pageId, blocks, meta: { childrenMap, textMap } };
}

type Init<Message> = Omit<Message, '$typeName' | '$unknown'>;

/** Its keys come from outside, so it inherits none. */
function table<Value>(): Record<string, Value> {
  return Object.create(null);
}
