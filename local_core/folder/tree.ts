import type { Store } from '../store/store.ts';
import { type View, type ViewMessage, viewColumns, viewMessage } from './views.ts';

/**
 * All views below one, parents first. Below a view in the trash these are the ones that its item holds:
 * what was deleted before is an item of its own.
 */
export function viewsBelow(store: Store, { id, trashItem }: Pick<View, 'id' | 'trashItem'>): View[] {
  // CROSS keeps the order of the tables. SQLite would choose to read all views there are.
  return store.rows<View>(
    `WITH RECURSIVE below (id) AS (
       SELECT id FROM views WHERE parent_id = ?1 AND trash_item IS ?2
       UNION ALL
       SELECT views.id FROM below JOIN views ON parent_id = below.id AND trash_item IS ?2
     )
     SELECT ${viewColumns} FROM below CROSS JOIN views USING (id)`,
    id,
    trashItem,
  );
}

/** How many levels of pages a branch has, the view itself being the first. */
export function levelsOf(store: Store, view: View): number {
  const levels = new Map([[view.id, 1]]);
  for (const { id, parentId } of viewsBelow(store, view)) levels.set(id, levels.get(parentId!)! + 1);
  return [...levels.values()].reduce((deepest, level) => Math.max(deepest, level));
}

/** The view with its children in order, at every depth. */
export function viewWithChildren(store: Store, view: View): ViewMessage {
  return viewMessage(view, nest(view.id, viewsBelow(store, view)));
}

/** A workspace's pages, each with its children. */
export function workspaceTree(store: Store, workspaceId: string): ViewMessage[] {
  // Much faster than a walk down the tree. It also finds what lies below the pages of rows.
  const sql = `SELECT ${viewColumns} FROM views WHERE workspace_id = ? AND parent_id IS NOT NULL AND trash_item IS NULL`;
  return nest(workspaceId, store.rows<View>(sql, workspaceId));
}

/** The present children of a view or workspace, in order. */
export function childrenOf(store: Store, parentId: string): View[] {
  const sql = `SELECT ${viewColumns} FROM views WHERE parent_id = ? AND trash_item IS NULL ORDER BY place`;
  return store.rows<View>(sql, parentId);
}

/** Puts views below each other. Those that aren't below the topmost id are left out. */
function nest(topId: string, views: View[]): ViewMessage[] {
  const childrenOf = new Map<string, ViewMessage[]>([[topId, []]]);
  for (const view of views) childrenOf.set(view.id, []);
  // Places order the children of one parent. What they say about others does no harm.
  for (const view of views.sort((a, b) => a.place - b.place)) {
    childrenOf.get(view.parentId!)?.push(viewMessage(view, childrenOf.get(view.id)));
  }
  return childrenOf.get(topId)!;
}
