import type { MessageInitShape } from '@bufbuild/protobuf';
import type { PlacedTablePBSchema } from '~proto/document_pb.ts';
import { isLinked } from '../database/database_contents.ts';
import {
  type BlockPlace,
  blocksThatShow,
  nameHome,
  showTable,
  type TablesInTexts,
  tableShownBy,
} from '../document/shown_tables.ts';
import type { Context } from '../engine/context.ts';
import { newId } from '../engine/ids.ts';
import { announceToParent } from './announce.ts';
import { copyView, isCopiedWithText } from './copies.ts';
import { hasRoomBelow, lastPlace } from './places.ts';
import { belongsToText, moveBelowText, textsShowing } from './table_homes.ts';
import { deleteViews } from './trash.ts';
import { restore } from './trash_moves.ts';
import { levelsOf } from './tree.ts';
import { findView, type View } from './views.ts';

/**
 * A table belongs to the page that shows it. A new block gets the table that it names, or a copy while another text
 * shows that one, so that nobody writes in two places at once.
 */
export const tablesInTexts: TablesInTexts = {
  settle(context, documentId, { arrived, takenBack }) {
    const { store } = context;
    const text = findView(store, documentId);
    if (!text) return [];
    const unsettled = new Set(arrived);
    const placed: MessageInitShape<typeof PlacedTablePBSchema>[] = [];
    for (const blockId of arrived) {
      const block = { documentId, id: blockId };
      const table = findView(store, tableShownBy(store, block) ?? '');
      const isOther = (other: BlockPlace) => other.documentId !== documentId || !unsettled.has(other.id);
      const view = table && giveTable(context, text, table, isOther);
      unsettled.delete(blockId);
      if (!view) continue;
      const isCopy = view.id !== table.id;
      if (isCopy) showTable(store, block, view.id);
      nameHome(store, view.id, view.parentId!);
      placed.push({ blockId, viewId: view.id, parentId: view.parentId!, isCopy });
    }
    for (const id of new Set(takenBack)) {
      const table = findView(store, id);
      const isOwn = table?.parentId === documentId || isLinked(store, id);
      if (table?.trashItem === null && isOwn && blocksThatShow(store, id).length === 0)
        deleteViews(context, [id]);
    }
    return placed;
  },
};

/** The view that a new block is to show, as it then is; undefined when it shows what it names. */
function giveTable(
  context: Context,
  text: View,
  table: View,
  isOther: (block: BlockPlace) => boolean,
): View | undefined {
  const { store } = context;
  const isCopied = isCopiedWithText(store, table, text);
  if (isCopied && textsShowing(store, table, isOther).length > 0) return copyBelow(context, table, text);
  // In a page of the trash it isn't seen, and so stays where it is.
  if (table.workspaceId !== text.workspaceId || text.trashItem !== null) return undefined;
  const isAtHome = table.parentId === text.id && table.trashItem === null;
  if (
    isCopied &&
    belongsToText(store, table) &&
    !isAtHome &&
    hasRoomBelow(store, text.id, levelsOf(store, table))
  ) {
    moveBelowText(context, table, text);
    return findView(store, table.id);
  }
  // Any other comes back to where it was, unless that is in the trash itself.
  const item = store.value<number>('SELECT number FROM trash_items WHERE view_id = ?', table.id);
  if (item !== undefined && (findView(store, table.parentId!)?.trashItem ?? null) === null)
    restore(context, [item]);
  return undefined;
}

function copyBelow(context: Context, table: View, { id: textId, workspaceId, trashItem }: View): View {
  const { store } = context;
  const parentId = hasRoomBelow(store, textId) ? textId : workspaceId;
  const id = newId();
  copyView(context, table, { id, parentId, place: lastPlace(store, parentId), trashItem }, []);
  const copy = findView(store, id)!;
  if (trashItem === null) announceToParent(context, copy, 'created');
  return copy;
}
