import { ErrorCode } from '~proto/envelope_pb.ts';
import { refuse } from '../engine/refusal.ts';
import { type OrderedList, placeAtEnd, placeBehind } from '../store/ordered_list.ts';
import type { Store } from '../store/store.ts';
import { liesIn } from './surroundings.ts';
import { findView, presentView } from './views.ts';

/** A view or a workspace that may get children; refuses any other id. */
export function findParent(store: Store, id: string): { id: string; workspaceId: string } {
  if (store.value('SELECT id FROM workspaces WHERE id = ?', id)) return { id, workspaceId: id };
  return presentView(store, id);
}

/** The place at the end of a parent's children. */
export const lastPlace = (store: Store, parentId: string) => placeAtEnd(store, childrenAsList(parentId));

/** The place right behind a view, among its siblings. */
export const placeBehindView = (store: Store, id: string, parentId: string) =>
  placeBehind(store, childrenAsList(parentId), id);

/** The place at the index, which counts the present children; the end when there are fewer or it is absent. */
export function placeAtIndex(store: Store, parentId: string, index: number | undefined): number {
  if (index === 0) return placeBehind(store, childrenAsList(parentId), undefined);
  const sql =
    'SELECT id FROM views WHERE parent_id = ? AND trash_item IS NULL ORDER BY place LIMIT 1 OFFSET ?';
  const previous = index === undefined ? undefined : store.value(sql, parentId, index - 1);
  return previous === undefined ? lastPlace(store, parentId) : placeBehindView(store, previous, parentId);
}

/**
 * Where a view goes that was dropped behind `previousId`: first when that is absent, last when it is the
 * view itself or has another parent, as after a drop on its own parent.
 */
export function placeOfDrop(
  store: Store,
  id: string,
  parentId: string,
  previousId: string | undefined,
): number {
  if (previousId === undefined) return placeAtIndex(store, parentId, 0);
  const previous = previousId === id ? undefined : findView(store, previousId);
  return previous?.parentId === parentId && previous.trashItem === null
    ? placeBehindView(store, previousId, parentId)
    : lastPlace(store, parentId);
}

/** Pages lie in each other, and so do their messages. Those who read them give up at a hundred. */
const deepest = 90;

/** Whether there is room below a parent for a page, or for a branch with so many levels. */
export const hasRoomBelow = (store: Store, parentId: string, levels = 1) =>
  pathOf(store, parentId).length + levels <= deepest;

export function refuseTooDeep(store: Store, parentId: string, levels?: number): void {
  if (hasRoomBelow(store, parentId, levels)) return;
  refuse(ErrorCode.InvalidParams, "Pages can't lie in each other more than 90 deep.");
}

/**
 * Refuses to move a view into itself or into what lies in it, which would cut the branch off. Pages of a table's rows
 * lie in the table, too.
 */
export function refuseOwnBranch(store: Store, id: string, parentId: string): void {
  if (liesIn(store, parentId, id)) refuse(ErrorCode.InvalidParams, "A page can't go into itself.");
}

/** The id, and those of all that it lies in. */
function pathOf(store: Store, id: string): string[] {
  const path: string[] = [];
  for (let at: string | null | undefined = id; at; at = findView(store, at)?.parentId) path.push(at);
  return path;
}

function childrenAsList(parentId: string): OrderedList {
  return { table: 'views', id: 'id', where: 'parent_id = ?', values: [parentId] };
}
