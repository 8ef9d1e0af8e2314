import type { MessageInitShape } from '@bufbuild/protobuf';
import { givenName } from '~/bridge/protocol/given_name.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ViewPBSchema } from '~proto/folder_pb.ts';
import type { Context } from '../engine/context.ts';
import { encode } from '../engine/encoded.ts';
import { refuse } from '../engine/refusal.ts';
import type { Store } from '../store/store.ts';

/** A view as it is stored. The table's columns say more about each member. */
export interface View {
  id: string;
  workspaceId: string;
  parentId: string | null;
  place: number;
  name: string;
  layout: number;
  iconType: number;
  icon: string;
  createTime: number;
  favorite: number | null;
  recent: number | null;
  trashItem: number | null;
  /** The first words of the view's document; null until they are read. */
  firstWords: string | null;
}

export type ViewMessage = MessageInitShape<typeof ViewPBSchema>;

const columnOf: { [Member in keyof View]: string } = {
  id: 'id',
  workspaceId: 'workspace_id',
  parentId: 'parent_id',
  place: 'place',
  name: 'name',
  layout: 'layout',
  iconType: 'icon_type',
  icon: 'icon',
  createTime: 'create_time',
  favorite: 'favorite',
  recent: 'recent',
  trashItem: 'trash_item',
  firstWords: 'first_words',
};
const members = Object.keys(columnOf) as (keyof View)[];

/** What to select for a `View`. */
export const viewColumns = members.map((member) => `views.${columnOf[member]} AS ${member}`).join(', ');

const insertSql = `INSERT INTO views (${Object.values(columnOf)}) VALUES (${members.map(() => '?')})`;

type NewView = Partial<View> & Pick<View, 'id' | 'workspaceId' | 'parentId' | 'name' | 'layout'>;

/** Stores a new view. Its contents are made apart. */
export function insertView({ store, now }: Context, view: NewView): View {
  const whole: View = {
    place: 0,
    iconType: 0,
    icon: '',
    createTime: now,
    favorite: null,
    recent: null,
    trashItem: null,
    firstWords: '',
    ...view,
  };
  store.run(insertSql, ...members.map((member) => whole[member]));
  return whole;
}

export function findView(store: Store, id: string): View | undefined {
  return store.row<View>(`SELECT ${viewColumns} FROM views WHERE id = ?`, id);
}

/** Those of the views that exist. */
export function findViews(store: Store, ids: readonly string[]): View[] {
  const sql = `SELECT ${viewColumns} FROM views WHERE id IN (SELECT value FROM json_each(?))`;
  return ids.length > 0 ? store.rows<View>(sql, JSON.stringify(ids)) : [];
}

/** Whether pages wait in the trash for rows that were deleted. Nobody sees them there. */
export const arePagesOfRowsInTrash = (store: Store): boolean =>
  store.value('SELECT 1 FROM trash_items JOIN views ON id = view_id WHERE parent_id IS NULL LIMIT 1') !==
  undefined;

/** The view; refuses an unknown id, and a view in the trash. That refusal carries the view, as `describe` gives it. */
export function presentView(store: Store, id: string, describe = (view: View) => viewMessage(view)): View {
  const view = findView(store, id) ?? refuse(ErrorCode.RecordNotFound, 'This page no longer exists.');
  if (view.trashItem !== null) {
    refuse(ErrorCode.RecordNotFound, 'This page is in the trash.', encode(ViewPBSchema, describe(view)));
  }
  return view;
}

/** As `presentView`, for what needs a place in the tree: the page of a table's row has none. */
export function viewInTree(store: Store, id: string): View & { parentId: string } {
  const view = presentView(store, id);
  const { parentId } = view;
  if (parentId === null) refuse(ErrorCode.InvalidParams, 'This page belongs to the row of a table.');
  return { ...view, parentId };
}

/** The first words, to be shown in place of a missing name; empty for a view that has one. */
export const shownFirstWords = (view: Pick<View, 'name' | 'firstWords'>): string =>
  givenName(view) ? '' : (view.firstWords ?? '');

/** The view as it is sent. Without children it says nothing about them: the screens keep those they know. */
export function viewMessage(view: View, childViews?: ViewMessage[]): ViewMessage {
  return {
    id: view.id,
    parentViewId: view.parentId ?? '',
    name: view.name,
    createTime: BigInt(view.createTime),
    layout: view.layout,
    icon: view.icon ? { ty: view.iconType, value: view.icon } : undefined,
    isFavorite: view.favorite !== null,
    childViews,
    firstWords: shownFirstWords(view),
  };
}
