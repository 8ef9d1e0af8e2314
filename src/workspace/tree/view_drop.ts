import type { ViewCache } from '../views/view_cache.ts';
import { isDatabaseLayout } from '../views/view_layout.ts';
import type { TreeRow } from './tree_rows.ts';

/** Where a page that is dragged over a row would land: before it, in it or behind it. */
export type DraggableHoverPosition = 'top' | 'center' | 'bottom';

/** What a drop does. It fits into `ViewEvent.move`. */
export interface ViewDrop {
  readonly position: DraggableHoverPosition;
  readonly newParentId: string;
  /** The page that it then stands behind; undefined when it comes first. */
  readonly prevId: string | undefined;
}

/** How the lifted row lies over the one below it. */
interface Overlap {
  /** From the top of the row below to the top of the lifted one. */
  readonly offset: number;
  readonly rowHeight: number;
}

/** What would happen if the dragged page were let go here. Undefined where it may not land. */
export function findDrop(
  draggedId: string,
  row: TreeRow,
  overlap: Overlap,
  { view, childIds }: Pick<ViewCache, 'view' | 'childIds'>,
): ViewDrop | undefined {
  const target = view(row.viewId);
  if (!target || row.isNestedDatabase || isWithin(target.id, draggedId, view)) return undefined;
  const position = positionOver(overlap, row.isFirstChild);
  const isDatabase = isDatabaseLayout(target.layout);
  switch (position) {
    case 'top':
      return { position, newParentId: target.parentViewId, prevId: undefined };
    case 'center':
      return isDatabase
        ? undefined
        : { position, newParentId: target.id, prevId: childIds(target.id)?.at(-1) };
    case 'bottom':
      // Behind an open page comes its first child, and that is where the line is drawn.
      return row.isExpanded && !isDatabase
        ? { position, newParentId: target.id, prevId: undefined }
        : { position, newParentId: target.parentViewId, prevId: target.id };
  }
}

/** Only the first row of a list can be landed before: the others have one that can be landed behind. */
function positionOver({ offset, rowHeight }: Overlap, isFirstChild: boolean): DraggableHoverPosition {
  if (isFirstChild && offset < -5) return 'top';
  return offset > rowHeight / 5 ? 'bottom' : 'center';
}

/** Whether a page is the other one or lies anywhere below it. */
function isWithin(viewId: string, ancestorId: string, view: ViewCache['view']): boolean {
  for (let id: string | undefined = viewId; id; id = view(id)?.parentViewId) {
    if (id === ancestorId) return true;
  }
  return false;
}
