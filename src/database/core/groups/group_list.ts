import type { GroupChangesPB, GroupPB, GroupRowsNotificationPB } from '~proto/filter_sort_group_pb.ts';

type Groups = readonly GroupPB[];

export function changeGroups(
  groups: Groups,
  { updateGroups, deletedGroups, insertedGroups }: GroupChangesPB,
): Groups {
  const updated = new Map(updateGroups.map((group) => [group.groupId, group]));
  const list = groups
    .map((group) => updated.get(group.groupId) ?? group)
    .filter(({ groupId }) => !deletedGroups.includes(groupId));
  for (const { group, index } of insertedGroups) {
    if (group && !list.some(({ groupId }) => groupId === group.groupId)) list.splice(index, 0, group);
  }
  return list;
}

/** Rows that a group lost, gained or has in another place. */
export function changeGroupRows(groups: Groups, changed: GroupRowsNotificationPB): Groups {
  const { groupId, groupName, deletedRows, insertedRows, updatedRows } = changed;
  const index = groups.findIndex((group) => group.groupId === groupId);
  const group = groups[index];
  if (!group) return groups;
  const inserted = insertedRows.flatMap(({ rowMeta }) => rowMeta?.id ?? []);
  const gone = new Set([...deletedRows, ...inserted]);
  const updated = new Map(updatedRows.map((meta) => [meta.id, meta]));
  const rows = group.rows.filter(({ id }) => !gone.has(id)).map((meta) => updated.get(meta.id) ?? meta);
  for (const { rowMeta, index = 0 } of insertedRows) if (rowMeta) rows.splice(index, 0, rowMeta);
  return groups.with(index, { ...group, groupName: groupName ?? group.groupName, rows });
}
