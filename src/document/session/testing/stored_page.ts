import { create } from '@bufbuild/protobuf';
import { type DocumentDataPB, DocumentDataPBSchema } from '~proto/document_pb.ts';

export interface StoredBlock {
  readonly ty?: string;
  readonly data?: string;
  /** Beside the data, as some cores keep it. */
  readonly text?: string;
  readonly children?: readonly string[];
}

/** A core's answer to whoever opens a document, with the blocks by their ids. "page" holds all others. */
export function storedPage(blocks: Readonly<Record<string, StoredBlock>>): DocumentDataPB {
  const entries = Object.entries(blocks);
  const texts = entries.flatMap(([id, { text }]) => (text === undefined ? [] : [[`${id}-text`, text]]));
  return create(DocumentDataPBSchema, {
    pageId: 'page',
    blocks: Object.fromEntries(
      entries.map(([id, { ty = id === 'page' ? 'page' : 'paragraph', data = '{}', text }]) => [
        id,
        {
          id,
          ty,
          data,
          childrenId: `${id}-children`,
          ...(text !== undefined && { externalId: `${id}-text`, externalType: 'text' }),
        },
      ]),
    ),
    meta: {
      childrenMap: Object.fromEntries(
        entries.map(([id, { children = [] }]) => [`${id}-children`, { children: [...children] }]),
      ),
      textMap: Object.fromEntries(texts),
    },
  });
}
