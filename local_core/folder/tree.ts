import type { Store } from '../store/store.ts';
import { type View, type ViewMessage, viewColumns, viewMessage } from './views.ts';

/**
 * All views below one, parents first. Below a view in the trash these are the ones that its item holds:
 * what was deleted before is an item of its own.
 */
export function viewsBelow(store: Store, { id, trashItem }: Pick<View, 'id' | 'trashItem'>): View[] {
  return store.rows<View>(
    `WITH RECURSIVE below AS (
       SELECT * FROM views WHERE parent_id = ?1 AND trash_item IS ?2
       UNION ALL
       SELECT views.* FROM below JOIN views ON views.parent_id = below.id AND views.trash_item IS ?2
     )
     SELECT ${viewColumns} FROM below AS views`,
    id,
    trashItem,
  );
}

/** The view with its children in order, at every depth. */
export function viewWithChildren(store: Store, view: View): ViewMessage {
  return viewMessage(view, nest(view.id, viewsBelow(store, view)));
}

/** A workspace's pages, each with its children. */
export function workspaceTree(store: Store, workspaceId: string): ViewMessage[] {
  return nest(workspaceId, viewsBelow(store, { id: workspaceId, trashItem: null }));
}

/** The present children of a view or workspace, in order. */
export function childrenOf(store: Store, parentId: string): View[] {
  const sql = `SELECT ${viewColumns} FROM views WHERE parent_id = ? AND trash_item IS NULL ORDER BY place`;
  return store.rows<View>(sql, parentId);
}

function nest(topId: string, views: View[]): ViewMessage[] {
  const childrenOf = new Map<string, ViewMessage[]>([[topId, []]]);
  for (const view of views) childrenOf.set(view.id, []);
  // Places order the children of one parent. What they say about others does no harm.
  for (const view of views.sort((a, b) => a.place - b.place)) {
    childrenOf.get(view.parentId!)!.push(viewMessage(view, childrenOf.get(view.id)));
  }
  return childrenOf.get(topId)!;
}
