import { fromBinary } from '@bufbuild/protobuf';
import { BinaryReader } from '@bufbuild/protobuf/wire';
import {
  type GroupChangesPB,
  type GroupPB,
  GroupPBSchema,
  type GroupRowsNotificationPB,
  RepeatedGroupPBSchema,
} from '~proto/filter_sort_group_pb.ts';
import { splitRows } from '../rows/packed_rows.ts';
import type { RowInfo } from '../rows/row_info.ts';

/** A column of a board. Its rows are those of the view. */
export interface Group
  extends Pick<GroupPB, 'fieldId' | 'groupId' | 'groupName' | 'isDefault' | 'isVisible'> {
  readonly rowIds: readonly string[];
}
type Groups = readonly Group[];

export function groupOf({ fieldId, groupId, groupName, isDefault, isVisible, rows }: GroupPB): Group {
  return { fieldId, groupId, groupName, isDefault, isVisible, rowIds: rows.map(({ id }) => id) };
}

/** Reads the groups of a board without unpacking their rows, which the view has already. */
export function readGroups(bytes: Uint8Array): Groups {
  const groups: Group[] = [];
  const reader = new BinaryReader(bytes);
  while (reader.pos < reader.len) {
    const [member, wireType] = reader.tag();
    if (member !== RepeatedGroupPBSchema.field.items.number) {
      reader.skip(wireType, member);
      continue;
    }
    const { rows, rest } = splitRows(reader.bytes(), GroupPBSchema.field.rows.number);
    groups.push({ ...groupOf(fromBinary(GroupPBSchema, rest)), rowIds: rows.map(({ rowId }) => rowId) });
  }
  return groups;
}

/** A row that goes from one group of a board to another. */
export interface CardMove {
  readonly rowId: string;
  readonly fromGroupId: string;
  readonly toGroupId: string;
}

export const withCardMoves = (groups: Groups, moves: readonly CardMove[]): Groups =>
  moves.reduce((moved, { rowId, fromGroupId, toGroupId }) => {
    if (fromGroupId === toGroupId) return moved;
    return moved.map((group) => {
      if (group.groupId !== fromGroupId && group.groupId !== toGroupId) return group;
      const others = group.rowIds.filter((id) => id !== rowId);
      return { ...group, rowIds: group.groupId === toGroupId ? [...others, rowId] : others };
    });
  }, groups);

const arranged = new WeakMap<Groups, { readonly rows: readonly RowInfo[]; readonly groups: Groups }>();

/**
 * Puts the rows of each group in the order of the view. Boards that are grouped by the same field share their groups,
 * and what is reported of them counts in the order of one.
 */
export function inOrderOf(rows: readonly RowInfo[], groups: Groups): Groups {
  if (groups.length === 0) return groups;
  const known = arranged.get(groups);
  if (known?.rows === rows) return known.groups;
  const places = new Map(rows.map(({ rowId }, index) => [rowId, index]));
  const placeOf = (rowId: string) => places.get(rowId) ?? rows.length;
  const inOrder = groups.map((group) => {
    const { rowIds } = group;
    const isSorted = rowIds.every((id, index) => index === 0 || placeOf(rowIds[index - 1]!) <= placeOf(id));
    return isSorted ? group : { ...group, rowIds: rowIds.toSorted((a, b) => placeOf(a) - placeOf(b)) };
  });
  arranged.set(groups, { rows, groups: inOrder });
  return inOrder;
}

export function changeGroups(
  groups: Groups,
  { updateGroups, deletedGroups, insertedGroups }: GroupChangesPB,
): Groups {
  const updated = new Map(updateGroups.map((group) => [group.groupId, groupOf(group)]));
  const list = groups
    .map((group) => updated.get(group.groupId) ?? group)
    .filter(({ groupId }) => !deletedGroups.includes(groupId));
  for (const { group, index } of insertedGroups) {
    if (group && !list.some(({ groupId }) => groupId === group.groupId))
      list.splice(index, 0, groupOf(group));
  }
  return list;
}

/** Rows that a group lost, gained or has in another place. */
export function changeGroupRows(groups: Groups, changed: GroupRowsNotificationPB): Groups {
  const { groupId, groupName, deletedRows, insertedRows } = changed;
  const index = groups.findIndex((group) => group.groupId === groupId);
  const group = groups[index];
  if (!group) return groups;
  const inserted = insertedRows.flatMap(({ rowMeta }) => rowMeta?.id ?? []);
  const gone = new Set([...deletedRows, ...inserted]);
  const rowIds = group.rowIds.filter((id) => !gone.has(id));
  for (const { rowMeta, index = 0 } of insertedRows) if (rowMeta) rowIds.splice(index, 0, rowMeta.id);
  return groups.with(index, { ...group, groupName: groupName ?? group.groupName, rowIds });
}
