import type { MessageInitShape } from '@bufbuild/protobuf';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { TrashPBSchema } from '~proto/folder_pb.ts';
import type { Context } from '../engine/context.ts';
import { refuse } from '../engine/refusal.ts';
import type { Store } from '../store/store.ts';
import { currentUser } from '../users/session.ts';
import { pagesInside } from './pages_inside.ts';
import { hasRoomBelow, lastPlace } from './places.ts';
import { levelsOf, viewsBelow } from './tree.ts';
import { findView, shownFirstWords, type View, viewColumns } from './views.ts';

/**
 * Puts a view into the trash as one item with all below it, and gives these views as they were. What lay
 * there before stays an item of its own.
 */
export function putInTrash({ store, now }: Context, view: View): View[] {
  const views = [view, ...viewsBelow(store, view)];
  const item = store.value<number>(
    'INSERT INTO trash_items (view_id, delete_time) VALUES (?, ?) RETURNING number',
    view.id,
    now,
  )!;
  const ids = JSON.stringify(views.map(({ id }) => id));
  const isMeant = 'IN (SELECT value FROM json_each(?))';
  store.run(`UPDATE views SET trash_item = ?, recent = NULL WHERE id ${isMeant}`, item, ids);
  store.run(`UPDATE workspaces SET latest_view_id = NULL WHERE latest_view_id ${isMeant}`, ids);
  return views;
}

/**
 * Brings an item back to its old place, or to the end of the top level when its parent is gone, in the
 * trash itself, or has moved too deep. The page of a row needs no place. Gives its views, the topmost first.
 */
export function takeFromTrash(store: Store, item: number): View[] {
  const topId = store.value('DELETE FROM trash_items WHERE number = ? RETURNING view_id', item)!;
  store.run('UPDATE views SET trash_item = NULL WHERE trash_item = ?', item);
  const view = findView(store, topId)!;
  const { parentId, workspaceId } = view;
  const hasParent = () =>
    (parentId === workspaceId || findView(store, parentId!)?.trashItem === null) &&
    hasRoomBelow(store, parentId!, levelsOf(store, view));
  if (parentId !== null && !hasParent()) {
    const place = lastPlace(store, workspaceId);
    store.run('UPDATE views SET parent_id = ?, place = ? WHERE id = ?', workspaceId, place, topId);
  }
  const top = findView(store, topId)!;
  return [top, ...viewsBelow(store, top)];
}

/** The item to restore for a view of the trash. What lies in a deleted row's page is restored without that page. */
export function itemWith(store: Store, view: View & { trashItem: number }): number {
  const isOfRow = store.value(
    'SELECT 1 FROM trash_items JOIN views ON id = view_id WHERE number = ? AND parent_id IS NULL',
    view.trashItem,
  );
  return isOfRow ? asOwnItem(store, view) : view.trashItem;
}

/** Makes a view of the trash, with what lies below it, an item of its own, and gives the item. */
export function asOwnItem(store: Store, view: View): number {
  const known = store.value<number>('SELECT number FROM trash_items WHERE view_id = ?', view.id);
  if (known !== undefined) return known;
  const ids = [view, ...viewsBelow(store, view)].map(({ id }) => id);
  const item = store.value<number>(
    `INSERT INTO trash_items (view_id, delete_time)
     SELECT ?, delete_time FROM trash_items WHERE number = ? RETURNING number`,
    view.id,
    view.trashItem,
  )!;
  const sql = 'UPDATE views SET trash_item = ? WHERE id IN (SELECT value FROM json_each(?))';
  store.run(sql, item, JSON.stringify(ids));
  return item;
}

/** Makes an item a part of the one that holds its new parent. */
export function joinItem(store: Store, item: number, other: number): void {
  store.run('DELETE FROM trash_items WHERE number = ?', item);
  store.run('UPDATE views SET trash_item = ? WHERE trash_item = ?', other, item);
}

/** A view that is in the trash; refuses any other, and the page of a deleted row, which comes and goes with that. */
export function viewInTrash(store: Store, id: string): View & { trashItem: number } {
  const view = findView(store, id);
  const trashItem = view?.trashItem ?? refuse(ErrorCode.RecordNotFound, "This page isn't in the trash.");
  if (view!.parentId === null) refuse(ErrorCode.InvalidParams, 'This page belongs to the row of a table.');
  return { ...view!, trashItem };
}

/** The topmost view of each item, the one deleted last first. The pages of deleted rows aren't among them. */
export function trashedTops(store: Store): (View & { trashItem: number })[] {
  return store.rows(
    `SELECT ${viewColumns} FROM trash_items JOIN views ON id = view_id
     WHERE workspace_id = ? AND parent_id IS NOT NULL ORDER BY number DESC`,
    currentUser(store).workspaceId,
  );
}

/** The trash as its list shows it, the item deleted last first. */
export function listTrash(store: Store): MessageInitShape<typeof TrashPBSchema>[] {
  const inside = pagesInside(store);
  return store
    .rows<View & { deleteTime: number }>(
      `SELECT ${viewColumns}, delete_time AS deleteTime
       FROM trash_items JOIN views ON id = view_id
       WHERE workspace_id = ? AND parent_id IS NOT NULL ORDER BY number DESC`,
      currentUser(store).workspaceId,
    )
    .map((view) => ({
      id: view.id,
      name: view.name,
      firstWords: shownFirstWords(view),
      layout: view.layout,
      modifiedTime: BigInt(view.deleteTime),
      createTime: BigInt(view.createTime),
      ...inside(view),
    }));
}
