import { Delta } from '~/editor/core/delta.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { refuse } from '../engine/refusal.ts';
import type { Store } from '../store/store.ts';

/**
 * A block's text is the "delta" in its data. The editor sends it twice: first as a text with an id, then
 * with the block, in the step that makes the whole change. Only the second counts, or a stop in between
 * would leave half a step. A block without a "delta" has its text here.
 */
export function setText(store: Store, documentId: string, textId: string, json: string): void {
  if (store.run('UPDATE texts SET text = ? WHERE document_id = ? AND id = ?', json, documentId, textId))
    return;
  store.run(
    'INSERT OR REPLACE INTO unclaimed_texts (document_id, id, text) VALUES (?, ?, ?)',
    documentId,
    textId,
    json,
  );
}

/** The text with that id; empty when there is none. */
export const textOf = (store: Store, documentId: string, textId: string): Delta =>
  readDelta(
    store.value('SELECT text FROM texts WHERE document_id = ? AND id = ?', documentId, textId) ??
      store.value('SELECT text FROM unclaimed_texts WHERE document_id = ? AND id = ?', documentId, textId),
  );

/** Called when a block that names the text was stored; `isInData` tells whether its data has the text. */
export function claimText(store: Store, documentId: string, textId: string, isInData: boolean): void {
  if (isInData) store.run('DELETE FROM texts WHERE document_id = ? AND id = ?', documentId, textId);
  else {
    store.run(
      `INSERT OR IGNORE INTO texts (document_id, id, text) VALUES (?1, ?2, coalesce(
         (SELECT text FROM unclaimed_texts WHERE document_id = ?1 AND id = ?2), '[]'))`,
      documentId,
      textId,
    );
  }
  store.run('DELETE FROM unclaimed_texts WHERE document_id = ? AND id = ?', documentId, textId);
}

/** Reads a delta as it is sent; nothing, "null" and "[]" are all the empty one. */
export function readDelta(json: string | undefined): Delta {
  if (!json) return new Delta();
  try {
    return Delta.fromJson(JSON.parse(json) ?? []);
  } catch {
    return refuse(ErrorCode.DocumentDataInvalid, "This text can't be read. It was not saved.");
  }
}
