import type { MessageInitShape } from '@bufbuild/protobuf';
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { GroupPBSchema } from '~proto/filter_sort_group_pb.ts';
import { refuse } from '../../engine/refusal.ts';
import type { Store } from '../../store/store.ts';
import { type Field, fieldsOf } from '../fields/field.ts';
import { ticked, unticked } from '../fields/kinds/checkbox.ts';
import { changeChoices, optionsOf } from '../fields/kinds/select.ts';
import { joinedMetas, withMetas } from '../rows/row.ts';
import type { DatabaseView } from '../views/database_view.ts';

/** A column of a board. */
export interface Group {
  id: string;
  name: string;
  /** What a row's cell must hold to stand here. Null: the rows that stand in no other group. */
  choice: string | null;
  isVisible: boolean;
}

/** Fields of these types can group a board; a board without a field takes the first of the first type. */
export const groupingTypes = [FieldType.SingleSelect, FieldType.MultiSelect, FieldType.Checkbox];

/** The field that groups the view; undefined where it isn't a board, and where its field has gone. */
export function groupingFieldOf(store: Store, view: DatabaseView): Field | undefined {
  if (view.layout !== DatabaseLayoutPB.Board) return undefined;
  return fieldsOf(store, view).find(
    ({ key, fieldType }) => key === view.groupingField && groupingTypes.includes(fieldType),
  );
}

export function findGroup(store: Store, view: DatabaseView, id: string): { field: Field; group: Group } {
  const field = groupingFieldOf(store, view);
  const group = field && groupsOf(store, view, field).find((each) => each.id === id);
  return group ? { field, group } : refuse(ErrorCode.RecordNotFound, "This group can't be found.");
}

/** What a cell holds once its row has gone from one group to another. Its other choices stay. */
export function contentInGroup(field: Field, content: string, from: Group | undefined, to: Group): string {
  if (field.fieldType === FieldType.Checkbox) return to.choice ? ticked : unticked;
  if (!to.choice) return '';
  return changeChoices(field, content, { chosen: [to.choice], unchosen: from?.choice ? [from.choice] : [] });
}

/** The groups of a board in its order, hidden ones included. */
export function groupsOf(store: Store, view: DatabaseView, field: Field): Group[] {
  const names = new Map(groupsBy(field).map(({ id, name }) => [id, name]));
  const sql = 'SELECT id, choice, is_visible AS isVisible FROM board_groups WHERE view = ? ORDER BY place';
  return store
    .rows<Omit<Group, 'isVisible' | 'name'> & { isVisible: number }>(sql, view.key)
    .map(({ id, choice, isVisible }) => ({
      id,
      name: names.get(id) ?? '',
      choice,
      isVisible: isVisible === 1,
    }));
}

export function saveGroups(store: Store, view: DatabaseView, groups: readonly Omit<Group, 'name'>[]): void {
  store.run('DELETE FROM board_groups WHERE view = ?', view.key);
  const sql = 'INSERT INTO board_groups (view, place, id, choice, is_visible) VALUES (?, ?, ?, ?, ?)';
  for (const [place, { id, choice, isVisible }] of groups.entries()) {
    store.run(sql, view.key, place, id, choice, isVisible);
  }
}

/** Gives a board the groups of its field as it is now. Known ones keep their place, new ones go to the end. */
export function updateGroups(store: Store, view: DatabaseView, field: Field): void {
  const wanted = groupsBy(field);
  const present = groupsOf(store, view, field);
  const wantedIds = new Set(wanted.map(({ id }) => id));
  const presentIds = new Set(present.map(({ id }) => id));
  saveGroups(store, view, [
    ...present.filter(({ id }) => wantedIds.has(id)),
    ...wanted.filter(({ id }) => !presentIds.has(id)),
  ]);
}

/** Gives a copied board the order of the original one, and hides the same groups. */
export function copyGroups(store: Store, from: [DatabaseView, Field], to: [DatabaseView, Field]): void {
  const originals = groupsBy(from[1]).map(({ id }) => id);
  const copies = groupsBy(to[1]);
  saveGroups(
    store,
    to[0],
    groupsOf(store, ...from).map(({ id, isVisible }) => ({ ...copies[originals.indexOf(id)]!, isVisible })),
  );
}

function groupsBy(field: Field): Group[] {
  const group = (id: string, name: string, choice: string | null) => ({ id, name, choice, isVisible: true });
  if (field.fieldType === FieldType.Checkbox) {
    // With the field's id, or two boards would share their groups. Screens tell them by the ending.
    return [group(`${field.id}:Yes`, 'Yes', 'Yes'), group(`${field.id}:No`, 'No', null)];
  }
  const options = optionsOf(field).map(({ id, name }) => group(id, name, id));
  return [group(field.id, 'Ungrouped', null), ...options];
}

/**
 * SQL for which rows of the board `?1` stand in which group: `group_id`, `row` and `place`. A row with
 * several choices stands in several groups.
 */
export const rowsInGroups = (condition = 'row_order.view = ?1') => `
  SELECT row_order.row, row_order.place, ifnull(
    chosen.id,
    (SELECT id FROM board_groups WHERE view = ?1 AND choice IS NULL)
  ) AS group_id
  FROM row_order
  LEFT JOIN cells ON cells.row = row_order.row
    AND cells.field = (SELECT grouping_field FROM database_views WHERE key = ?1)
  LEFT JOIN json_each(cells.content) AS choice
    ON choice.value IN (SELECT choice FROM board_groups WHERE view = ?1)
  LEFT JOIN board_groups AS chosen ON chosen.view = ?1 AND chosen.choice = choice.value
  WHERE ${condition}`;

/** The groups as the screens get them, each with all of its rows. */
export function groupMessages(
  store: Store,
  view: DatabaseView,
  field: Field,
  groups: readonly Group[],
): MessageInitShape<typeof GroupPBSchema>[] {
  const sql = `
    SELECT group_id, ${joinedMetas(GroupPBSchema.field.rows.number)} AS metas
    FROM (${rowsInGroups()}) AS member JOIN rows ON rows.key = member.row
    GROUP BY group_id`;
  const rows = groups.length ? store.rows<{ group_id: string; metas: Uint8Array }>(sql, view.key) : [];
  const metas = new Map(rows.map(({ group_id, metas }) => [group_id, metas]));
  return groups.map(({ id, name, isVisible }) => {
    const isDefault = id === field.id;
    const group = { fieldId: field.id, groupId: id, groupName: name, isDefault, isVisible };
    return withMetas(group, GroupPBSchema.field.rows.number, metas.get(id));
  });
}
