/*
 * Applies the single steps of editing a page to the tables of blocks and texts. applyAction checks
 * that a block is named and hands the action to the insertion, the update or the deletion. An
 * insertion begins with a deletion, so a block that is sent twice ends up there once. Blocks refer
 * to their parent by id and have a place among its children, which findPlace chooses from what is
 * still there.
 */
import { type BlockActionPayloadPB, type BlockActionPB, BlockActionTypePB } from '~proto/document_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { Context } from '../engine/context.ts';
import { refuse } from '../engine/refusal.ts';
import { type OrderedList, placeAtEnd, placeBehind } from '../store/ordered_list.ts';
import type { Store } from '../store/store.ts';
import { readBlockData } from './block_data.ts';
import { claimText } from './texts.ts';

/**
 * Applies one action of an editing step. Another open editor may have deleted what it refers to. It then
 * finds the nearest sound place or is left out: refused, the editor would send the step for ever, and
 * everything behind it would stay unsaved.
 */
export function applyAction(context: Context, document: Document, { action, payload }: BlockActionPB): void {
  const { block } = payload ?? {};
  if (!block?.id)
    refuse(ErrorCode.InvalidParams, 'This change of the page names no block. It was not saved.');
  // From here on the payload exists and its block has an id, which the `!` here and in insertBlock
  // rely on.
  switch (action) {
    case BlockActionTypePB.Insert:
      insertBlock(context, document, payload!);
      break;
    case BlockActionTypePB.Update:
      updateBlock(context, document, block.id, block.data);
      break;
    case BlockActionTypePB.Delete:
      deleteBlock(context, document, block.id);
      break;
    default:
      refuse(ErrorCode.NotSupportYet, "Pages can't be changed in this way yet.");
  }
}

/**
 * Copied documents keep the ids of their blocks, so a block is identified by the document's id and
 * its own together. Each query here needs both.
 */
export interface Document {
  id: string;
  /** The block that holds all others. */
  pageId: string;
}

function insertBlock(context: Context, document: Document, payload: BlockActionPayloadPB): void {
  const { store } = context;
  const { id, ty, data, childrenId, parentId } = payload.block!;
  // `hasText` depends on a "delta" list, even an empty one: {"delta":[]} gives true, {"level":1}
  // gives false.
  const { json, hasText } = readBlockData(data);
  // A block that has this id already goes first, with all below it. Done after findPlace, it could
  // still be chosen as the parent or counted among the siblings.
  deleteBlock(context, document, id);

  const textId = payload.textId || undefined;
  // The parent named beside the block goes before the one in the block itself.
  const place = findPlace(context, document, payload.parentId || parentId, payload.prevId);
  store.run(
    `INSERT INTO blocks (document_id, id, parent_id, place, type, data, children_id, text_id)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
    document.id,
    id,
    place.parentId,
    place.place,
    ty,
    json,
    childrenId || id,
    textId,
  );
  if (textId) claimText(store, document.id, textId, hasText);
}

function findPlace(
  context: Context,
  document: Document,
  parentId: string,
  previousId: string | undefined,
): { parentId: string; place: number } {
  const { store } = context;
  if (!hasBlock(store, document.id, parentId)) {
    context.warn('A new block went to the end of its page: its parent is gone.');
    return { parentId: document.pageId, place: placeAtEnd(store, childrenOf(document, document.pageId)) };
  }
  const siblings = childrenOf(document, parentId);
  // The previous block must also have this very parent. If it exists but is now below another
  // block, the new one goes to the end of the parent that was asked for.
  if (previousId && !hasBlock(store, document.id, previousId, parentId)) {
    context.warn('A new block went behind its siblings: the one before it is gone.');
    return { parentId, place: placeAtEnd(store, siblings) };
  }
  return { parentId, place: placeBehind(store, siblings, previousId || undefined) };
}

/** Only the data: the block's other members arrive empty. */
function updateBlock(context: Context, document: Document, id: string, data: string): void {
  const { store } = context;
  const { json, hasText } = readBlockData(data);
  const block = store.row<{ textId: string | null }>(
    'SELECT text_id AS textId FROM blocks WHERE document_id = ? AND id = ?',
    document.id,
    id,
  );
  if (!block) {
    context.warn('A change of a block was left out: the block is gone.');
    return;
  }
  // Replaces the data as a whole; members that weren't sent are not kept from before.
  store.run('UPDATE blocks SET data = ? WHERE document_id = ? AND id = ?', json, document.id, id);
  if (block.textId) claimText(store, document.id, block.textId, hasText);
}

/** The block with all below it. That it is gone already is no error. */
function deleteBlock({ store }: Context, document: Document, id: string): void {
  // Every other block hangs below this one, so the whole page would go. An insertion with the
  // page's own id is refused here as well.
  if (id === document.pageId) {
    refuse(ErrorCode.InvalidParams, "A page can't lose the block that holds all others.");
  }
  // The usual end when insertBlock calls this for a new block.
  if (!hasBlock(store, document.id, id)) return;
  // Collects the block and then, level by level, what is below it: for a with the children b and
  // c, these are a, b and c. This ends because parents never form a loop: insertBlock deletes all
  // below a block before it looks for a parent, and an update leaves the parent as it is.
  const ids = store.column(
    `WITH RECURSIVE below (id) AS (
       VALUES (?2)
       UNION ALL
       SELECT blocks.id FROM below JOIN blocks ON document_id = ?1 AND parent_id = below.id
     )
     SELECT id FROM below`,
    document.id,
    id,
  );
  // The ids travel as one JSON value, so the statement is the same for any number of blocks. The
  // numbered parameters let both deletions below share condition and values.
  const deleted = 'document_id = ?1 AND id IN (SELECT value FROM json_each(?2))';
  const values = [document.id, JSON.stringify(ids)];
  // The texts go first, because they are found through the `text_id` of blocks that the next
  // statement deletes.
  store.run(
    `DELETE FROM texts WHERE document_id = ?1 AND id IN (SELECT text_id FROM blocks WHERE ${deleted})`,
    ...values,
  );
  store.run(`DELETE FROM blocks WHERE ${deleted}`, ...values);
}

/**
 * Describes the children of one block to the functions that give out places. The values stand in
 * the order of the question marks.
 */
function childrenOf(document: Document, parentId: string): OrderedList {
  return {
    table: 'blocks',
    id: 'id',
    where: 'document_id = ? AND parent_id = ?',
    values: [document.id, parentId],
  };
}

function hasBlock(store: Store, documentId: string, id: string, parentId?: string): boolean {
  const sql = 'SELECT parent_id FROM blocks WHERE document_id = ? AND id = ?';
  const parents = store.column<string | null>(sql, documentId, id);
  // Tells by the number of rows whether the block exists: the page's own block has null as its
  // parent and still counts.
  return parents.length > 0 && (parentId === undefined || parents[0] === parentId);
}
