import type { MessageInitShape } from '@bufbuild/protobuf';
import type { PlacedTablePBSchema } from '~proto/document_pb.ts';
import { isLinked } from '../database/database_contents.ts';
import {
  type BlockPlace,
  type ShownTable,
  showTable,
  type TablesInTexts,
  tableShownBy,
} from '../document/shown_tables.ts';
import type { Context } from '../engine/context.ts';
import { newId } from '../engine/ids.ts';
import type { Store } from '../store/store.ts';
import { announceToParent } from './announce.ts';
import { copyView, isCopiedWithText } from './copies.ts';
import { lastPlace } from './places.ts';
import { belongsToText, giveToText, homeIn, textsShowing } from './table_homes.ts';
import { deleteViews } from './trash.ts';
import { restore } from './trash_moves.ts';
import { viewsBelow } from './tree.ts';
import { findView, type View } from './views.ts';

type Placed = ShownTable & { readonly isCopy?: true };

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
      const viewId = tableShownBy(store, block);
      const isOther = (other: BlockPlace) => other.documentId !== documentId || !unsettled.has(other.id);
      if (viewId) {
        const table = giveTable(context, text, viewId, isOther);
        showTable(store, block, table);
        placed.push({ blockId, ...table });
      }
      unsettled.delete(blockId);
    }
    for (const id of new Set(takenBack)) {
      const table = findView(store, id);
      const isOwn = table?.parentId === documentId || isLinked(store, id);
      if (table?.trashItem === null && isOwn && !isStillShown(store, table)) deleteViews(context, [id]);
    }
    return placed;
  },
};

/** Whether a text shows the table or a view that would go with it. */
const isStillShown = (store: Store, table: View): boolean =>
  [table, ...viewsBelow(store, table)].some((view) => textsShowing(store, view).length > 0);

/** Finds the table that a new block shows: the one that it names, or a copy. */
function giveTable(
  context: Context,
  text: View,
  viewId: string,
  isOther: (block: BlockPlace) => boolean,
): Placed {
  const { store } = context;
  const table = findView(store, viewId);
  // The block may have been copied from another user of this device, whose tables stay theirs.
  if (table?.workspaceId !== text.workspaceId) return { viewId: '', parentId: '' };
  const isShown = textsShowing(store, table, isOther).length > 0;
  const isAtHome = table.parentId === text.id && table.trashItem === null;
  if (isAtHome && !isShown) return placeOf(table);
  const isTextsOwn = isCopiedWithText(store, table, text);
  if (isTextsOwn && isShown) return copyFor(context, text, table);
  // A text in the trash doesn't move a table: nobody sees it there.
  if (text.trashItem !== null) return placeOf(table);
  if (isTextsOwn && belongsToText(store, table)) giveToText(context, table, text);
  else bringBack(context, table);
  return placeOf(findView(store, viewId)!);
}

const placeOf = ({ id, parentId }: View): Placed => ({ viewId: id, parentId: parentId ?? '' });

/** Takes a table out of the trash to where it was, unless that is in the trash itself. */
function bringBack(context: Context, { id, parentId }: View): void {
  const { store } = context;
  const item = store.value<number>('SELECT number FROM trash_items WHERE view_id = ?', id);
  const isParentThere = (findView(store, parentId!)?.trashItem ?? null) === null;
  if (item !== undefined && isParentThere) restore(context, [item]);
}

function copyFor(context: Context, text: View, table: View): Placed {
  const { store } = context;
  const parentId = homeIn(store, text);
  const trashItem = parentId === text.id ? text.trashItem : null;
  const id = newId();
  copyView(context, table, { id, parentId, place: lastPlace(store, parentId), trashItem }, []);
  if (trashItem === null) announceToParent(context, findView(store, id)!, 'created');
  return { viewId: id, parentId, isCopy: true };
}
