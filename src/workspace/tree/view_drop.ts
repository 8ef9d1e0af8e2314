import type { DropZone } from '~/ui_kit/drag/drop_zone.ts';
import { showsTable } from '../pages/page_kinds.ts';
import type { View, ViewCache } from '../views/view_cache.ts';
import type { TreeRow } from './tree_rows.ts';

/** Where a dropped page goes. It fits into `movePage`. */
export interface ViewDrop {
  readonly newParentId: string;
  /** The page that it then stands behind; undefined when it comes first. */
  readonly prevId: string | undefined;
}

/** What would happen if the dragged page were let go here. Undefined where it may not land. */
export function findDrop(
  draggedId: string,
  row: TreeRow,
  zone: DropZone,
  { view, childIds }: Pick<ViewCache, 'view' | 'childIds'>,
): ViewDrop | undefined {
  const target = view(row.viewId);
  if (!target || row.isNestedDatabase || isWithin(target.id, draggedId, view)) return undefined;
  const isDatabase = showsTable(target);
  switch (zone) {
    case 'before': {
      const siblings = (childIds(target.parentViewId) ?? []).filter((id) => id !== draggedId);
      return { newParentId: target.parentViewId, prevId: siblings[siblings.indexOf(target.id) - 1] };
    }
    case 'inside':
      return isDatabase ? undefined : { newParentId: target.id, prevId: childIds(target.id)?.at(-1) };
    case 'after':
      // Behind an open page comes its first child, and that is where the line is drawn.
      return row.isExpanded && !isDatabase
        ? { newParentId: target.id, prevId: undefined }
        : { newParentId: target.parentViewId, prevId: target.id };
  }
}

/** What would happen if the dragged page were let go below all others. */
export function findDropAtEnd(
  draggedId: string,
  rootIds: readonly string[],
  view: ViewCache['view'],
): ViewDrop | undefined {
  const last = rootIds.map(view).findLast((root) => root !== undefined);
  return last && last.id !== draggedId ? { newParentId: last.parentViewId, prevId: last.id } : undefined;
}

/** Whether a page has a place of its own in the tree: the views of a table stand with it. */
export function isMovable({ parentViewId }: View, { view, childIds }: Pick<ViewCache, 'view' | 'childIds'>) {
  const parent = view(parentViewId);
  return childIds(parentViewId) !== undefined && !(parent && showsTable(parent));
}

/** Whether a page is the other one or lies anywhere below it. */
export function isWithin(viewId: string, ancestorId: string, view: ViewCache['view']): boolean {
  for (let id: string | undefined = viewId; id; id = view(id)?.parentViewId) {
    if (id === ancestorId) return true;
  }
  return false;
}

/** What the topmost page above this one lies in: the workspace, as soon as all its pages are known. */
export function topLevelOf({ parentViewId }: View, view: ViewCache['view']): string {
  const parent = view(parentViewId);
  return parent ? topLevelOf(parent, view) : parentViewId;
}
