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

/** Whether a table lies below a text, or did until that was deleted. Only then does it follow its blocks. */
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

/** Where the tables of a text lie: below it, or at the top when it lies too deep itself. */
export const homeIn = (store: Store, { id, workspaceId }: View, levels?: number): string =>
  hasRoomBelow(store, id, levels) ? id : workspaceId;

/** Moves a table below a text that shows it: into the trash if the text is there, and out of it if not. */
export function giveToText(context: Context, table: View, text: View): void {
  const { store } = context;
  const home = homeIn(store, text, levelsOf(store, table));
  const place = lastPlace(store, home);
  const isInTrash = text.trashItem !== null && home === text.id;
  if (table.trashItem === null && !isInTrash) {
    moveView(context, table, home, place);
    return;
  }
  if (table.trashItem === null) announceLeaving(context, moveToTrash(context, table));
  const item = asOwnItem(store, findView(store, table.id)!);
  store.run('UPDATE views SET parent_id = ?, place = ? WHERE id = ?', home, place, table.id);
  nameHome(store, table.id, home);
  if (isInTrash) joinItem(store, item, text.trashItem!);
  else restore(context, [item]);
}

/**
 * To be called before views are `deleted`: moves each table that would go with them to a text elsewhere that shows it.
 * `findGoing` finds what would go, and is asked again after each move; what it finds last is returned. A table that
 * only texts in the trash show is moved only when the deletion is for good.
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
      const texts = textsShowing(store, table, ({ documentId }) => !goingIds.has(documentId));
      return texts.find(({ id }) => isPresent(store, id, deletedIds)) ?? (isForGood ? texts[0] : undefined);
    };
    const shown = new Set(shownAmong(store, [...goingIds]));
    let hasMoved = false;
    for (const table of going) {
      if (!shown.has(table.id) || deletedIds.has(table.id) || !belongsToText(store, table)) continue;
      const text = findText(table);
      if (!text) continue;
      giveToText(context, table, text);
      hasMoved = true;
      break;
    }
    if (!hasMoved) return going;
  }
}
