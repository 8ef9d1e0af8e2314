import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { isLinked } from '../database/database_contents.ts';
import { type BlockPlace, blocksThatShow, nameHome, shownAmong } from '../document/shown_tables.ts';
import type { Context } from '../engine/context.ts';
import type { Store } from '../store/store.ts';
import { announceToParent, announceUpdate } from './announce.ts';
import { announceLeaving } from './leaving.ts';
import { hasRoomBelow, lastPlace } from './places.ts';
import { isPresent, liesIn } from './surroundings.ts';
import { asOwnItem, joinItem } from './trash_items.ts';
import { moveToTrash, restore } from './trash_moves.ts';
import { levelsOf } from './tree.ts';
import { findView, findViews, type View } from './views.ts';

/** The pages whose text shows a table, but for those that lie in the table itself. */
export function textsShowing(
  store: Store,
  table: View,
  isMeant: (block: BlockPlace) => boolean = () => true,
): View[] {
  const ids = blocksThatShow(store, table.id)
    .filter(isMeant)
    .map(({ documentId }) => documentId);
  return findViews(store, ids).filter(
    ({ id, workspaceId }) => workspaceId === table.workspaceId && !liesIn(store, id, table.id),
  );
}

/** Whether a table lies below a text, or did so until that was deleted. Only such a one moves by itself. */
export function belongsToText(store: Store, { id, parentId, workspaceId, layout }: View): boolean {
  if (layout === ViewLayoutPB.Document || parentId === workspaceId || isLinked(store, id)) return false;
  return (findView(store, parentId!)?.layout ?? ViewLayoutPB.Document) === ViewLayoutPB.Document;
}

/** Gives a view another place in the tree. */
export function moveView(context: Context, view: View, parentId: string, place: number): void {
  const { store } = context;
  store.run('UPDATE views SET parent_id = ?, place = ? WHERE id = ?', parentId, place, view.id);
  if (parentId === view.parentId) announceToParent(context, view, 'updated');
  else {
    nameHome(store, view.id, parentId);
    announceToParent(context, view, 'deleted');
    announceToParent(context, { ...view, parentId }, 'created');
  }
  announceUpdate(context, view.id);
}

/** Puts a table below a text, be one of them in the trash or both. It then stays or comes back with that page. */
export function moveBelowText(context: Context, table: View, text: View): void {
  const { store } = context;
  const place = lastPlace(store, text.id);
  if (table.trashItem === null && text.trashItem === null) {
    moveView(context, table, text.id, place);
    return;
  }
  if (table.trashItem === null) announceLeaving(context, moveToTrash(context, table));
  const item = asOwnItem(store, findView(store, table.id)!);
  store.run('UPDATE views SET parent_id = ?, place = ? WHERE id = ?', text.id, place, table.id);
  nameHome(store, table.id, text.id);
  if (text.trashItem === null) restore(context, [item]);
  else joinItem(store, item, text.trashItem);
}

/**
 * Moves each table that a text elsewhere shows out of what is deleted, and gives the rest. `findGoing` finds what
 * would go, with ever less in it. One that only texts in the trash show stays, unless the deletion is for good.
 */
export function keepShownTables(
  context: Context,
  findGoing: () => View[],
  deleted: readonly View[],
  isForGood = false,
): View[] {
  const { store } = context;
  const deletedIds = new Set(deleted.map(({ id }) => id));
  for (;;) {
    const going = findGoing();
    const goingIds = new Set(going.map(({ id }) => id));
    const findText = (table: View): View | undefined => {
      const texts = textsShowing(store, table, ({ documentId }) => !goingIds.has(documentId)).filter(
        ({ id }) => hasRoomBelow(store, id, levelsOf(store, table)),
      );
      return texts.find(({ id }) => isPresent(store, id, deletedIds)) ?? (isForGood ? texts[0] : undefined);
    };
    const shown = new Set(shownAmong(store, [...goingIds]));
    let hasMoved = false;
    for (const table of going) {
      if (!shown.has(table.id) || deletedIds.has(table.id) || !belongsToText(store, table)) continue;
      const text = findText(table);
      if (!text) continue;
      moveBelowText(context, table, text);
      hasMoved = true;
      break;
    }
    if (!hasMoved) return going;
  }
}
