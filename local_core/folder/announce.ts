import type { Context } from '../engine/context.ts';
import { childrenOf, viewWithChildren } from './tree.ts';
import { findView, type View, viewMessage } from './views.ts';

/**
 * Tells those who show the parent's children that this one has come, gone or changed. The top level of a
 * workspace is always sent whole. A view that is new to its place comes with all below it.
 */
export function announceToParent(
  context: Context,
  view: Pick<View, 'id' | 'parentId' | 'workspaceId'>,
  change: 'created' | 'deleted' | 'updated',
): void {
  const { store } = context;
  const { id, parentId, workspaceId } = view;
  if (parentId === null) return;
  if (parentId === workspaceId) {
    const items = childrenOf(store, workspaceId).map((child) =>
      child.id === id && change === 'created' ? viewWithChildren(store, child) : viewMessage(child),
    );
    context.post('DidUpdateWorkspaceViews', workspaceId, { items });
    return;
  }
  context.post('DidUpdateChildViews', parentId, {
    parentViewId: parentId,
    createChildViews: change === 'created' ? [viewWithChildren(store, findView(store, id)!)] : [],
    deleteChildViews: change === 'deleted' ? [id] : [],
    updateChildViews: change === 'updated' ? [viewMessage(findView(store, id)!)] : [],
  });
}

/** Tells of the view's new members, and gives it as it is now. */
export function announceUpdate(context: Context, id: string): View {
  const view = findView(context.store, id)!;
  context.post('DidUpdateView', id, viewMessage(view));
  return view;
}
