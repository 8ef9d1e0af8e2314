import type { Context } from '../engine/context.ts';
import { newId } from '../engine/ids.ts';
import { keepFirstWords } from './first_words.ts';
import { mayRefer, referToCopies } from './references.ts';

/** A block as it is first written. Its text is the "delta" in its data. */
export interface NewBlock {
  type: string;
  data: Readonly<Record<string, unknown>>;
}

/** A page without a paragraph can't be typed into. */
const emptyPage: readonly NewBlock[] = [{ type: 'paragraph', data: { delta: [] } }];

/** Makes the document of a view. */
export function createDocument({ store }: Context, id: string, blocks = emptyPage): void {
  const pageId = newId();
  store.run('INSERT INTO documents (id, page_id) VALUES (?, ?)', id, pageId);
  const insert = (blockId: string, parentId: string | null, place: number, { type, data }: NewBlock) =>
    store.run(
      `INSERT INTO blocks (document_id, id, parent_id, place, type, data, children_id, text_id)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
      id,
      blockId,
      parentId,
      place,
      type,
      JSON.stringify(data),
      newId(),
      'delta' in data ? newId() : null,
    );
  insert(pageId, null, 0, { type: 'page', data: {} });
  for (const [index, block] of blocks.entries()) insert(newId(), pageId, index, block);
  keepFirstWords(store, { id, pageId });
}

/**
 * Copies the documents of views; `copies` names the copy of each view, and may hold views without a
 * document. Where a block or a text names one of the views, its copy names the copied view.
 */
export function copyDocuments({ store }: Context, copies: ReadonlyMap<string, string>): void {
  const pairs = JSON.stringify([...copies]);
  const withCopies = 'WITH copies (original, copy) AS (SELECT value ->> 0, value ->> 1 FROM json_each(?))';
  store.run(
    `${withCopies} INSERT INTO documents (id, page_id)
     SELECT copy, page_id FROM copies JOIN documents ON id = original`,
    pairs,
  );
  store.run(
    `${withCopies} INSERT INTO blocks (document_id, id, parent_id, place, type, data, children_id, text_id)
     SELECT copy, id, parent_id, place, type, data, children_id, text_id
     FROM copies JOIN blocks ON document_id = original`,
    pairs,
  );
  store.run(
    `${withCopies} INSERT INTO texts (document_id, id, text)
     SELECT copy, id, text FROM copies JOIN texts ON document_id = original`,
    pairs,
  );
  for (const [table, column] of [
    ['blocks', 'data'],
    ['texts', 'text'],
  ]) {
    const referring = store.rows<{ documentId: string; id: string; json: string }>(
      `${withCopies} SELECT document_id AS documentId, id, ${column} AS json
       FROM copies JOIN ${table} ON document_id = copy WHERE ${mayRefer(column!)}`,
      pairs,
    );
    for (const { documentId, id, json } of referring) {
      store.run(
        `UPDATE ${table} SET ${column} = ? WHERE document_id = ? AND id = ?`,
        referToCopies(json, copies),
        documentId,
        id,
      );
    }
  }
}

/** Deletes the documents of views for good. Views without one are ignored. */
export function deleteDocuments({ store }: Context, ids: Iterable<string>): void {
  const deleted = JSON.stringify([...ids]);
  for (const table of ['blocks', 'texts', 'unclaimed_texts']) {
    store.run(`DELETE FROM ${table} WHERE document_id IN (SELECT value FROM json_each(?))`, deleted);
  }
  store.run('DELETE FROM documents WHERE id IN (SELECT value FROM json_each(?))', deleted);
}
