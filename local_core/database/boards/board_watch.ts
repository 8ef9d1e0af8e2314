import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import type { Context } from '../../engine/context.ts';
import type { Store } from '../../store/store.ts';
import type { Field } from '../fields/field.ts';
import { decodeMeta, findRow } from '../rows/row.ts';
import { type DatabaseView, findView, openViewsOf } from '../views/database_view.ts';
import { viewSettingMessage } from '../views/view_setting.ts';
import { type Group, groupingFieldOf, groupMessages, groupsOf } from './groups.ts';
import { indexesOf, type Place, placesOf, withoutPlaces } from './places.ts';

/** Telling of more rows than this one by one takes longer than filling the columns anew. */
const mostRowsTold = 200;

export interface Board {
  view: DatabaseView;
  field: Field;
  groups: Group[];
}

/** The boards that are told of changes. */
export function openBoards(store: Store, database: number): Board[] {
  return openViewsOf(store, database)
    .filter(({ layout }) => layout === DatabaseLayoutPB.Board)
    .flatMap((view) => {
      const field = groupingFieldOf(store, view);
      return field ? { view, field, groups: groupsOf(store, view, field) } : [];
    });
}

/**
 * Watches the open boards while a request changes cells, options, rows or their order. Called before the
 * change, it gives the function that then tells the boards what is different: first the groups, then the
 * rows in them. `rowsOf` gives the keys of the rows that may come to stand elsewhere on a board which is
 * grouped by the field; `isReordered` says that this may also be within a group.
 */
export function watchBoards(
  context: Context,
  asker: DatabaseView,
  rowsOf: (field: Field) => readonly number[],
  isReordered = false,
): () => void {
  const { store } = context;
  const boards = openBoards(store, asker.database);
  const watched = speakersOf(boards, asker).map(({ view, field }) => {
    const rows = rowsOf(field);
    const isTold = rows.length <= mostRowsTold;
    return { view, field, rows, isTold, before: isTold ? placesOf(store, view, rows, isReordered) : [] };
  });
  const filledAnew = new Set(watched.filter(({ isTold }) => !isTold).map(({ field }) => field.key));

  return () => {
    const told = new Set<string>();
    for (const board of boards) {
      if (filledAnew.has(board.field.key)) postRegrouping(context, board.view.id);
      else for (const id of postGroups(context, board)) told.add(id);
    }
    for (const { view, rows, isTold, before } of watched) {
      if (!isTold) continue;
      const after = placesOf(store, view, rows, isReordered);
      postPlaces(context, view, withoutPlaces(before, after), withoutPlaces(after, before), told);
    }
  };
}

/** Boards with the same field have the same groups, and one speaks for all: the asking one if it can. */
export function speakersOf(boards: readonly Board[], asker: DatabaseView): Board[] {
  const speakers = new Map<number, Board>();
  for (const board of boards) {
    if (!speakers.has(board.field.key) || board.view.key === asker.key) speakers.set(board.field.key, board);
  }
  return [...speakers.values()];
}

/** Sends a board its settings and groups anew. Without a grouping field it has no groups. */
export function postRegrouping(context: Context, viewId: string): void {
  const { store } = context;
  const view = findView(store, viewId);
  const field = groupingFieldOf(store, view);
  context.post('DidUpdateSettings', viewId, viewSettingMessage(store, view));
  const initialGroups = field && groupMessages(store, view, field, groupsOf(store, view, field));
  context.post('DidGroupByField', viewId, { viewId, initialGroups });
}

/** Tells a board of groups that are new, gone, renamed, shown or hidden. Gives the ids of those that came or went. */
function postGroups(context: Context, { view, groups: former }: Board): string[] {
  const { store } = context;
  const field = groupingFieldOf(store, view)!;
  const groups = groupsOf(store, view, field);
  const formerOf = (group: Group) => former.find(({ id }) => id === group.id);
  const inserted = groups.filter((group) => !formerOf(group));
  const updated = groups.filter((group) => {
    const before = formerOf(group);
    return before && (before.name !== group.name || before.isVisible !== group.isVisible);
  });
  const deletedGroups = former.map(({ id }) => id).filter((id) => !groups.some((group) => group.id === id));
  if (inserted.length + updated.length + deletedGroups.length > 0) {
    context.post('DidUpdateNumOfGroups', view.id, {
      viewId: view.id,
      insertedGroups: groupMessages(store, view, field, inserted).map((group) => ({
        group,
        index: groups.findIndex(({ id }) => id === group.groupId),
      })),
      deletedGroups,
      updateGroups: groupMessages(store, view, field, updated),
    });
  }
  return [...inserted.map(({ id }) => id), ...deletedGroups];
}

/** Tells each group which rows it has lost and gained, the losing groups first. */
function postPlaces(
  context: Context,
  view: DatabaseView,
  lost: readonly Place[],
  gained: readonly Place[],
  told: ReadonlySet<string>,
): void {
  const { store } = context;
  const gaining = new Set(gained.map(({ group }) => group));
  const losing = new Set(lost.map(({ group }) => group).filter((group) => !gaining.has(group)));
  for (const groupId of [...losing, ...gaining]) {
    // Groups come with their rows and go with them.
    if (told.has(groupId)) continue;
    const inserted = gained.filter(({ group }) => group === groupId);
    const indexes = indexesOf(store, view, inserted);
    context.post('DidUpdateGroupRow', groupId, {
      groupId,
      deletedRows: lost.filter(({ group }) => group === groupId).map(({ row }) => row),
      insertedRows: inserted.map(({ row }, nth) => ({
        rowMeta: decodeMeta(findRow(store, view, row).meta),
        index: indexes[nth],
      })),
    });
  }
}
