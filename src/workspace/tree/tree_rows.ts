import { useMemo, useSyncExternalStore } from 'react';
import { equals } from '~/base/equals.ts';
import { services } from '~/base/services.ts';
import { showsTable } from '../pages/page_kinds.ts';
import { type ViewCache, viewCacheKey } from '../views/view_cache.ts';
import { type ExpandedViews, expandedViewsKey } from './expanded_views.ts';

/** One row of the page tree. */
export interface TreeRow {
  /** Unlike the page's id it is unique: a favourite may also stand inside another one. */
  readonly key: string;
  readonly viewId: string;
  /** Undefined for the rows that the tree begins with. */
  readonly parentId: string | undefined;
  /** 0 for the rows that the tree begins with. */
  readonly level: number;
  readonly isExpanded: boolean;
  readonly hasChildren: boolean;
  /** A further view of its parent's database: a dot in place of the arrow, and it can't be dragged. */
  readonly isNestedDatabase: boolean;
  /** Pages can be dropped before it. Before most rows stands one that they can be dropped behind instead. */
  readonly hasPlaceBefore: boolean;
}

/** The pages and all that stands open below them, in the order in which they are drawn. */
export function listRows(
  rootIds: readonly string[],
  { view, childIds }: Pick<ViewCache, 'view' | 'childIds'>,
  isExpanded: (viewId: string) => boolean,
): TreeRow[] {
  const rows: TreeRow[] = [];
  const add = (ids: readonly string[], above?: TreeRow) => {
    const parent = above && view(above.viewId);
    const level = above ? above.level + 1 : 0;
    // A list may still name a page that has just gone to the trash.
    const views = ids.map(view).filter((found) => found !== undefined);
    for (const [index, child] of views.entries()) {
      const children = childIds(child.id) ?? [];
      const isNestedDatabase = parent !== undefined && showsTable(parent) && showsTable(child);
      const row: TreeRow = {
        key: `${above?.key ?? ''}/${child.id}`,
        viewId: child.id,
        parentId: above?.viewId,
        level,
        isExpanded: !isNestedDatabase && isExpanded(child.id),
        hasChildren: children.length > 0,
        isNestedDatabase,
        hasPlaceBefore: index === 0 || rows.at(-1)!.level > level,
      };
      rows.push(row);
      if (row.isExpanded) add(children, row);
    }
  };
  add(rootIds);
  return rows;
}

/**
 * The rows to draw for these pages. Rows stay the same objects until they change, and a new name changes
 * none: a row reads its page with `useView`.
 */
export function useTreeRows(rootIds: readonly string[]): readonly TreeRow[] {
  const cache = services.get(viewCacheKey);
  const expanded = services.get(expandedViewsKey);
  const rows = useMemo(() => new RowMemory(cache, expanded), [cache, expanded]);
  return useSyncExternalStore(rows.subscribe, () => rows.read(rootIds));
}

/** Lists the rows again only when the tree or its folds have changed. */
class RowMemory {
  #rows: readonly TreeRow[] = [];
  #madeFrom: readonly unknown[] = [];

  readonly #cache: ViewCache;
  readonly #expanded: ExpandedViews;

  constructor(cache: ViewCache, expanded: ExpandedViews) {
    this.#cache = cache;
    this.#expanded = expanded;
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    const stopCache = this.#cache.subscribe(listener);
    const stopExpanded = this.#expanded.subscribe(listener);
    return () => {
      stopCache();
      stopExpanded();
    };
  };

  read(rootIds: readonly string[]): readonly TreeRow[] {
    const madeFrom = [rootIds, this.#cache.treeVersion, this.#expanded.state];
    if (madeFrom.every((part, index) => part === this.#madeFrom[index])) return this.#rows;
    this.#madeFrom = madeFrom;
    const before = new Map(this.#rows.map((row) => [row.key, row]));
    const rows = listRows(rootIds, this.#cache, this.#expanded.isViewExpanded).map((row) => {
      const old = before.get(row.key);
      return equals(old, row) ? old! : row;
    });
    // What happens inside a folded page leaves the whole list as it is.
    const isSame = rows.length === this.#rows.length && rows.every((row, index) => row === this.#rows[index]);
    if (!isSame) this.#rows = rows;
    return this.#rows;
  }
}
