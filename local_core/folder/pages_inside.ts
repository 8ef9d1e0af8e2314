import type { MessageInitShape } from '@bufbuild/protobuf';
import type { TrashPBSchema } from '~proto/folder_pb.ts';
import type { Store } from '../store/store.ts';
import { type View, viewColumns, viewMessage } from './views.ts';

/** So many are named before somebody deletes a page for good; the others are only counted. */
const mostNamed = 3;

type Inside = Pick<MessageInitShape<typeof TrashPBSchema>, 'firstInside' | 'insideCount'>;

/** Tells of the topmost view of each item in the trash which pages went with it. */
export function pagesInside(store: Store): (view: View) => Inside {
  const counts = new Map(
    store
      .rows<{ trashItem: number; count: number }>(
        `SELECT trash_item AS trashItem, count(*) - 1 AS count FROM views
         WHERE trash_item IS NOT NULL GROUP BY trash_item HAVING count(*) > 1`,
      )
      .map(({ trashItem, count }) => [trashItem, count]),
  );
  return (view) => {
    const insideCount = counts.get(view.trashItem!) ?? 0;
    if (insideCount === 0) return {};
    return {
      firstInside: firstBelow(store, view, mostNamed).map((inside) => viewMessage(inside)),
      insideCount,
    };
  };
}

/** In the order of the tree: what lies in a page comes right behind it. */
function firstBelow(store: Store, { id, trashItem }: View, most: number): View[] {
  const found: View[] = [];
  const children = store.rows<View>(
    `SELECT ${viewColumns} FROM views WHERE parent_id = ? AND trash_item = ? ORDER BY place LIMIT ?`,
    id,
    trashItem,
    most,
  );
  for (const child of children) {
    if (found.length < most) found.push(child, ...firstBelow(store, child, most - found.length - 1));
  }
  return found;
}
