import type { Context } from '../engine/context.ts';
import { childrenOf, viewWithChildren } from './tree.ts';
import { findView, type View, viewMessage } from './views.ts';

type Change = 'created' | 'deleted' | 'updated';

/**
 * Tells those who show a view's siblings that it has come, gone or changed. A view that is new to its place
 * comes with all below it.
 */
export function announceToParent(context: Context, view: View, change: Change): void {
  const { store } = context;
  const { id, parentId } = view;
  if (parentId === null) return;
  if (isAtTop(view)) {
    announceTopLevel(context, [view], change);
    return;
  }
  context.post('DidUpdateChildViews', parentId, {
    parentViewId: parentId,
    createChildViews: change === 'created' ? [viewWithChildren(store, findView(store, id)!)] : [],
    deleteChildViews: change === 'deleted' ? [id] : [],
    updateChildViews: change === 'updated' ? [viewMessage(findView(store, id)!)] : [],
  });
}

export const isAtTop = ({ parentId, workspaceId }: View) => parentId === workspaceId;

/** The same for views at the top of a workspace, whose level is always sent whole: once is enough for all. */
export function announceTopLevel(context: Context, views: readonly View[], change: Change): void {
  const { store } = context;
  const created = new Set(change === 'created' ? views.map(({ id }) => id) : []);
  for (const workspaceId of new Set(views.map((view) => view.workspaceId))) {
    const items = childrenOf(store, workspaceId).map((view) =>
      created.has(view.id) ? viewWithChildren(store, view) : viewMessage(view),
    );
    context.post('DidUpdateWorkspaceViews', workspaceId, { items });
  }
}

/** Tells of the view's new members, and gives it as it is now. */
export function announceUpdate(context: Context, id: string): View {
  const view = findView(context.store, id)!;
  context.post('DidUpdateView', id, viewMessage(view));
  return view;
}
