import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { createDocument, type NewBlock } from '../document/document_contents.ts';
import type { Context } from '../engine/context.ts';
import { newId } from '../engine/ids.ts';
import { placeAtEnd } from '../store/ordered_list.ts';
import type { Store } from '../store/store.ts';
import { speaker } from '../texts/texts.ts';
import { wordsIn } from './words_in.ts';

/**
 * Gives each block a place in a document that opens, and each page of text a document. Answers with the documents of
 * which nothing is left; those that were `empty` have lost nothing.
 */
export function mendDocuments(context: Context, empty: ReadonlySet<string>): string[] {
  const { store } = context;
  store.run(
    `INSERT INTO documents (id, page_id)
     SELECT document_id, ifnull(max(id) FILTER (WHERE parent_id IS NULL), ?) FROM blocks
     WHERE document_id NOT IN (SELECT id FROM documents) GROUP BY document_id`,
    newId(),
  );
  const withoutPage = store.rows<{ id: string; pageId: string }>(
    `SELECT id, page_id AS pageId FROM documents
     WHERE NOT EXISTS (SELECT 1 FROM blocks WHERE document_id = documents.id AND blocks.id = page_id)`,
  );
  for (const { id, pageId } of withoutPage) {
    store.run(
      `INSERT INTO blocks (document_id, id, parent_id, place, type, data, children_id)
       VALUES (?, ?, NULL, 0, 'page', '{}', ?)`,
      id,
      pageId,
      newId(),
    );
  }
  hangUpBlocks(store);
  mendWords(store);

  const bare = store.column<string>(
    `SELECT id FROM views WHERE layout = ? AND id NOT IN (SELECT id FROM documents)
     UNION SELECT id FROM documents
     WHERE NOT EXISTS (SELECT 1 FROM blocks WHERE document_id = documents.id AND blocks.id <> page_id)`,
    ViewLayoutPB.Document,
  );
  for (const id of bare) writeAnew(context, id);
  return bare.filter((id) => !empty.has(id));
}

/** Says in the documents of which nothing is left that this is so. */
export function tellOfLostTexts(context: Context, documents: readonly string[]): void {
  const say = speaker(context.store);
  const text = say("The text of this page couldn't be rescued.");
  const blocks = [text, ''].map((insert) => ({
    type: 'paragraph',
    data: { delta: insert ? [{ insert }] : [] },
  }));
  for (const id of documents) writeAnew(context, id, blocks);
}

/** What the page's own block holds stays, such as a cover. */
function writeAnew(context: Context, id: string, blocks?: readonly NewBlock[]): void {
  const { store } = context;
  const ofPage = 'document_id = ? AND parent_id IS NULL';
  const data = store.value<string>(`SELECT data FROM blocks WHERE ${ofPage}`, id) ?? '{}';
  store.run('DELETE FROM blocks WHERE document_id = ?', id);
  store.run('DELETE FROM documents WHERE id = ?', id);
  createDocument(context, id, blocks);
  store.run(`UPDATE blocks SET data = ? WHERE ${ofPage}`, data, id);
}

/** Blocks whose parent is lost go to the end of their page. */
function hangUpBlocks(store: Store): void {
  const lost = store.rows<{ documentId: string; id: string; pageId: string }>(
    `SELECT document_id AS documentId, blocks.id, page_id AS pageId
     FROM blocks JOIN documents ON documents.id = document_id
     WHERE blocks.id <> page_id AND NOT EXISTS (
       SELECT 1 FROM blocks AS parent
       WHERE parent.document_id = blocks.document_id AND parent.id = blocks.parent_id
     )
     ORDER BY document_id, blocks.parent_id, place`,
  );
  for (const { documentId, id, pageId } of lost) {
    const values = [documentId, pageId];
    const where = 'document_id = ? AND parent_id = ?';
    const place = placeAtEnd(store, { table: 'blocks', id: 'id', where, values });
    const sql = 'UPDATE blocks SET parent_id = ?, place = ? WHERE document_id = ? AND id = ?';
    store.run(sql, pageId, place, documentId, id);
  }
}

/** A block whose data is broken keeps its words, without their looks. */
function mendWords(store: Store): void {
  const broken = store.rows<{ documentId: string; id: string; data: string }>(
    'SELECT document_id AS documentId, id, data FROM blocks WHERE NOT json_valid(data)',
  );
  for (const { documentId, id, data } of broken) {
    const insert = wordsIn(data, 'insert').join('');
    if (!insert) continue;
    const mended = JSON.stringify({ delta: [{ insert }] });
    store.run('UPDATE blocks SET data = ? WHERE document_id = ? AND id = ?', mended, documentId, id);
  }
}
