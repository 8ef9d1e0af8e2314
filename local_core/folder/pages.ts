/*
 * Answers the requests that make, change and move pages. A handler first looks up the page or
 * parent and refuses what isn't allowed, then writes to the store, and tells the listening screens
 * last, so that they hear of the new state. Where a page goes is worked out in `places.ts`; its
 * contents, a document or a table, are made under the same id as the page. Pages of table rows are
 * the exception: they have no parent, and making them tells nobody.
 */
import { shorten } from '~/base/short_text.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import {
  changeLayout,
  createDatabase,
  createFurtherView,
  type DatabaseViewLayout,
} from '../database/database_contents.ts';
import { createDocument } from '../document/document_contents.ts';
import type { Context } from '../engine/context.ts';
import type { Handlers } from '../engine/handlers.ts';
import { newId } from '../engine/ids.ts';
import { checkShort } from '../engine/length_limits.ts';
import { refuse } from '../engine/refusal.ts';
import { currentUser } from '../users/session.ts';
import { announceToParent, announceUpdate } from './announce.ts';
import { findParent, placeAtIndex, placeOfDrop, refuseOwnBranch, refuseTooDeep } from './places.ts';
import { moveView } from './table_homes.ts';
import { levelsOf } from './tree.ts';
import { findView, insertView, presentView, type View, viewInTree, viewMessage } from './views.ts';

/** Making, changing and moving pages. */
export const pages: Handlers = {
  CreateView(context, { parentViewId, name, layout, initialData, meta, setAsCurrent, index }) {
    if (initialData.length > 0) refuseData();
    const { store } = context;
    const parent = findParent(store, parentViewId);
    // The new page needs one level below the parent. Deeper trees would make messages that their
    // readers give up on.
    refuseTooDeep(store, parent.id);
    const view = insertView(context, {
      id: newId(),
      workspaceId: parent.workspaceId,
      parentId: parent.id,
      place: placeAtIndex(store, parent.id, index),
      name: checkShort(name),
      layout,
    });
    // This can still refuse, after the view was inserted. The request then has to be undone as a
    // whole, or a page without contents would stay in the tree.
    createContents(context, view, meta.database_id);
    if (setAsCurrent) {
      // The page becomes the latest one of the workspace it lies in, which is taken from its
      // parent.
      store.run('UPDATE workspaces SET latest_view_id = ? WHERE id = ?', view.id, view.workspaceId);
    }
    announceToParent(context, view, 'created');
    return viewMessage(view);
  },

  /**
   * The page of a table's row. Two open screens may both ask for it, so it is made only once. The row's title may
   * be longer than a name.
   */
  CreateOrphanView(context, { viewId: id, name, layout, initialData }) {
    if (!id) refuse(ErrorCode.RecordNotFound, "This row's page has no id.");
    if (initialData.length > 0) refuseData();
    if (layout !== ViewLayoutPB.Document) refuse(ErrorCode.InvalidParams, "A row's page is a document.");
    // A page that exists is answered as it is, before anything is written, so a second request
    // neither renames it nor touches its document.
    const present = findView(context.store, id);
    if (present) return viewMessage(present);
    // There is no parent to take the workspace from, so it is that of the current user.
    const { workspaceId } = currentUser(context.store);
    createDocument(context, id);
    return viewMessage(insertView(context, { id, workspaceId, parentId: null, name: shorten(name), layout }));
  },

  UpdateView(context, { viewId, name, layout, desc, thumbnail, isFavorite }) {
    // Even an empty text or `false` is refused here, because just an absent field means no change.
    if (desc !== undefined || thumbnail !== undefined || isFavorite !== undefined) {
      refuse(ErrorCode.NotSupportYet, "This part of a page can't be changed yet.");
    }
    const view = presentView(context.store, viewId);
    if (name !== undefined) {
      context.store.run('UPDATE views SET name = ? WHERE id = ?', checkShort(name), viewId);
    }
    // Sending the layout that a page already has is no change, so a document may name its own
    // layout without being refused.
    if (layout !== undefined && layout !== view.layout) {
      // Both the old and the new layout must show a table: grid to board passes, while document to
      // grid and grid to document are refused.
      if (!showsDatabase(layout) || !showsDatabase(view.layout)) {
        refuse(
          ErrorCode.InvalidParams,
          'Only a table, a board or a calendar can be shown as another of them.',
        );
      }
      context.store.run('UPDATE views SET layout = ? WHERE id = ?', layout, viewId);
      changeLayout(context, viewId, layout);
    }
    // This comes after all the writes and gives back the page as it is now, which the parent's
    // notification and the answer both use.
    const changed = announceUpdate(context, viewId);
    announceToParent(context, changed, 'updated');
    return viewMessage(changed);
  },

  UpdateViewIcon(context, { viewId, icon }) {
    const { store } = context;
    presentView(store, viewId);
    // An absent icon is stored as type 0 with an empty value, which reads as no icon.
    const { ty = 0, value = '' } = icon ?? {};
    store.run('UPDATE views SET icon_type = ?, icon = ? WHERE id = ?', ty, checkShort(value), viewId);
    announceToParent(context, announceUpdate(context, viewId), 'updated');
  },

  MoveNestedView(context, { viewId, newParentId, prevViewId }) {
    const { store } = context;
    const view = viewInTree(store, viewId);
    const parent = findParent(store, newParentId);
    refuseOwnBranch(store, viewId, parent.id);
    // The whole branch must fit, not just its top: a page with one level of children needs two
    // levels below the new parent.
    refuseTooDeep(store, parent.id, levelsOf(store, view));
    if (parent.workspaceId !== view.workspaceId) {
      refuse(ErrorCode.InvalidParams, "A page can't move to another workspace.");
    }
    // An absent `prevViewId` means first; one that is the page itself, or lies elsewhere, means
    // last.
    const place = placeOfDrop(store, viewId, parent.id, prevViewId);
    moveView(context, view, parent.id, place);
  },
};

const refuseData = () => refuse(ErrorCode.NotSupportYet, "A page can't be made from existing data yet.");

/**
 * Also narrows the type, so that the layout can be handed to the functions that make and change
 * tables.
 */
const showsDatabase = (layout: ViewLayoutPB): layout is DatabaseViewLayout =>
  layout === ViewLayoutPB.Grid || layout === ViewLayoutPB.Board || layout === ViewLayoutPB.Calendar;

/**
 * Without a table's id, the page gets a new table of its own; with one, it becomes another view of
 * that table.
 */
function createContents(context: Context, { id, layout }: View, databaseId: string | undefined): void {
  if (layout === ViewLayoutPB.Document) createDocument(context, id);
  else if (!showsDatabase(layout)) refuse(ErrorCode.InvalidParams, 'There is no such kind of page.');
  else if (databaseId === undefined) createDatabase(context, id, layout);
  else createFurtherView(context, id, layout, databaseId);
}
