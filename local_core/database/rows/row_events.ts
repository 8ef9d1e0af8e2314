/*
 * Answers the requests about rows: making, copying, deleting, restoring and moving them, and
 * reading or changing their metas. A handler first finds the view and the rows, so that an unknown
 * one is refused before anything is written. Handlers that change where rows stand call
 * watchBoards before they place, remove or move one, and call the function it returns once the
 * lists of rows have been told. The rows' pages are left to `pages`, which gets the document's id
 * from the meta.
 */
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { RowMetaPB } from '~proto/row_pb.ts';
import type { Context } from '../../engine/context.ts';
import type { Handlers } from '../../engine/handlers.ts';
import { checkShort } from '../../engine/length_limits.ts';
import { postField, postRowMove, postRows } from '../announcements.ts';
import { openBoards, speakersOf, watchBoards } from '../boards/board_watch.ts';
import { contentInGroup, findGroup } from '../boards/groups.ts';
import { placesOf } from '../boards/places.ts';
import { readContent, writeContent } from '../cells/cells.ts';
import { fieldAmong, fieldsOf, refuseField } from '../fields/field.ts';
import { cellsOf } from '../fields/field_kinds.ts';
import { dateFromSeconds } from '../fields/kinds/date_time.ts';
import { checkLength } from '../length_limit.ts';
import type { RowPages } from '../row_pages.ts';
import { type DatabaseView, findView } from '../views/database_view.ts';
import { completeLayouts } from '../views/layouts.ts';
import { copyCells } from './copy_cells.ts';
import { forgetOldRows, forgetRow, removeRow, returnCells, returnRow } from './deleted_rows.ts';
import { makeRow } from './new_row.ts';
import { decodeMeta, encodeMeta, findRow, type Row } from './row.ts';
import { indexOfRow, moveTo, placeAgain, placeNewRow, placeRowBehind } from './row_order.ts';

export const makeRowEvents = (pages: RowPages): Handlers => ({
  CreateRow(context, { viewId, rowPosition, groupId, data }) {
    const { store } = context;
    const view = findView(store, viewId);
    const row = makeRow(context, view.database);
    const postGroups = watchBoards(context, view, () => [row.key]);
    placeNewRow(store, view, row.key, rowPosition);
    const fields = data ? fieldsOf(store, view) : [];
    for (const [fieldId, text] of Object.entries(data?.cellDataByFieldId ?? {})) {
      const field = fieldAmong(fields, fieldId);
      // Dates come as seconds here and not as typed text. A kind of field that can't read typed
      // text refuses it, but an empty text needs no reader and is written as it is.
      const read =
        field.fieldType === FieldType.DateTime ? dateFromSeconds : cellsOf(store, field).fromTyping;
      writeContent(store, field, row, text ? (read ?? refuseField)(text) : '');
    }
    // Comes after the given cells, because the content for the group is built on what the cell
    // already holds.
    if (groupId) {
      const { field, group } = findGroup(store, view, groupId);
      const content = contentInGroup(field, readContent(store, field, row), undefined, group);
      writeContent(store, field, row, content);
    }
    postNewRow(context, view, row);
    postGroups();
    return decodeMeta(row.meta);
  },

  DuplicateRow(context, { viewId, rowId }) {
    const { store } = context;
    const view = findView(store, viewId);
    const original = findRow(store, view, rowId);
    const meta = decodeMeta(original.meta);
    // The copy takes over icon, cover and whether the page is empty, but makeRow gives it an id
    // and a document of its own.
    const row = makeRow(context, view.database, meta);
    const postGroups = watchBoards(context, view, () => [row.key]);
    placeRowBehind(store, view.database, row.key, original.key);
    // The distance between the keys: for a copy with key 40 of a row with key 12 it is 28.
    const rowDistance = row.key - original.key;
    for (const field of fieldsOf(store, view)) {
      copyCells(store, { from: field, to: field.key, row: original.key, rowDistance });
    }
    pages.copy(context, meta.documentId, decodeMeta(row.meta).documentId);
    postNewRow(context, view, row);
    postGroups();
  },

  DeleteRow(context, { viewId, rowId }) {
    const { store } = context;
    context.makesRoom = true;
    const view = findView(store, viewId);
    const row = findRow(store, view, rowId);
    const postGroups = watchBoards(context, view, () => [row.key]);
    // From here on the store no longer has the row. What follows uses the id and meta that were
    // read before.
    removeRow(store, row);
    postRows(context, view.database, () => ({ deletedRows: [row.id] }));
    postGroups();
    pages.putAside(context, decodeMeta(row.meta).documentId);
    // Comes after the page was put aside, since even the row just deleted may be among the
    // forgotten ones. The pages of forgotten rows can't be asked back any more, so they go too.
    if (forgetOldRows(store)) pages.deleteLost(context);
  },

  RestoreRow(context, { viewId, rowId }) {
    const { store } = context;
    // Allowed on a full device, too: a row that was deleted there by mistake would be lost.
    context.makesRoom = true;
    const view = findView(store, viewId);
    const row = returnRow(store, view, rowId);
    const postGroups = watchBoards(context, view, () => [row.key]);
    const changedFields = returnCells(store, view, row);
    placeAgain(store, view.database, row);
    // Only now, because returnCells and placeAgain both look up their copies through the deleted
    // row.
    forgetRow(store, row);
    if (changedFields.length > 0) completeLayouts(store, view.database);
    // The fields are announced before the row, so that new options are known when a cell that uses
    // them arrives.
    for (const id of changedFields) postField(context, view, id);
    postNewRow(context, view, row, false);
    postGroups();
    const meta = decodeMeta(row.meta);
    pages.bringBack(context, meta.documentId);
    return meta;
  },

  MoveRow(context, { viewId, fromRowId, toRowId }) {
    const { store } = context;
    const view = findView(store, viewId);
    const row = findRow(store, view, fromRowId);
    const target = findRow(store, view, toRowId);
    // In a view that isn't a board, no row is named to the boards as changed. A move onto the row
    // itself changes no place, as moveBeside returns early.
    const isBoard = view.layout === DatabaseLayoutPB.Board;
    const postGroups = watchBoards(context, view, () => (isBoard ? [row.key] : []), true);
    postRowMove(context, view, row, () => moveTo(store, view, row, target));
    postGroups();
  },

  GetRowMeta({ store }, { viewId, rowId }) {
    return decodeMeta(findRow(store, findView(store, viewId), rowId).meta);
  },

  UpdateRowMeta(context, { viewId, id, iconUrl, coverUrl, isDocumentEmpty }) {
    const { store } = context;
    const view = findView(store, viewId);
    const row = findRow(store, view, id);
    const meta = decodeMeta(row.meta);
    // An empty text takes the icon or cover away.
    if (iconUrl !== undefined) meta.icon = checkShort(iconUrl) || undefined;
    if (coverUrl !== undefined) meta.cover = checkLength(coverUrl) || undefined;
    // What is undefined stays as it was. This has to be compared with undefined, since false is a
    // value to be stored.
    if (isDocumentEmpty !== undefined) meta.isDocumentEmpty = isDocumentEmpty;
    store.run('UPDATE rows SET meta = ? WHERE key = ?', encodeMeta(meta), row.key);
    postRowMeta(context, view, row, meta);
  },
});

/**
 * The row must have its places by now: the index is counted for each view, and can differ from one
 * to the next.
 */
function postNewRow(context: Context, { database }: DatabaseView, row: Row, isNew = true): void {
  const rowMeta = decodeMeta(row.meta);
  postRows(context, database, (view) => ({
    insertedRows: [{ rowMeta, index: indexOfRow(context.store, view, row.key), isNew }],
  }));
}

/** The list of rows learns of it first: the row's title takes its icon from there. */
function postRowMeta(context: Context, view: DatabaseView, row: Row, rowMeta: RowMetaPB): void {
  const { store } = context;
  postRows(context, view.database, () => ({ updatedRows: [{ rowId: row.id, rowMeta }] }));
  context.post('DidUpdateRowMeta', row.id, rowMeta);
  for (const board of speakersOf(openBoards(store, view.database), view)) {
    // A row can stand in several groups of a board, and each of them is told.
    for (const { group } of placesOf(store, board.view, [row.key])) {
      context.post('DidUpdateGroupRow', group, { groupId: group, updatedRows: [rowMeta] });
    }
  }
}
