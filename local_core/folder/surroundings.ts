import { viewsWithRowPage } from '../database/database_contents.ts';
import type { Store } from '../store/store.ts';
import { findView, type View } from './views.ts';

/** What a view lies in: its parent, or, when it is the page of a row, the views of the row's table. */
const around = (store: Store, { id, parentId }: View): string[] =>
  parentId === null ? viewsWithRowPage(store, id) : [parentId];

/** Whether a view is another one or lies in it, at whatever depth: also as the page of one of its rows. */
export function liesIn(store: Store, id: string, outerId: string, seen = new Set<string>()): boolean {
  if (id === outerId) return true;
  const view = seen.has(id) ? undefined : findView(store, id);
  seen.add(id);
  return view !== undefined && around(store, view).some((each) => liesIn(store, each, outerId, seen));
}

/** Whether somebody can still get to a view when `gone` have been deleted. */
export function isPresent(
  store: Store,
  id: string,
  gone: ReadonlySet<string>,
  seen = new Set<string>(),
): boolean {
  const view = seen.has(id) || gone.has(id) ? undefined : findView(store, id);
  seen.add(id);
  if (!view || view.trashItem !== null) return false;
  if (view.parentId === view.workspaceId) return true;
  return around(store, view).some((each) => isPresent(store, each, gone, seen));
}
