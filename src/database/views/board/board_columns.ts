import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { DatabaseState } from '../../core/database_state.ts';
import type { Group } from '../../core/groups/group_list.ts';
import type { RowInfo } from '../../core/rows/row_info.ts';

/** A group as a board shows it. */
export interface BoardColumn {
  readonly group: Group;
  readonly name: string;
  /** In the order of the view. */
  readonly rows: readonly RowInfo[];
}

interface BoardColumns {
  readonly shown: readonly BoardColumn[];
  readonly hidden: readonly BoardColumn[];
}

/** The columns of a board, and those that its owner has hidden, both in the board's order. */
export function boardColumns({
  groups,
  rows,
  fields,
  layoutSetting,
}: Pick<DatabaseState, 'groups' | 'rows' | 'fields' | 'layoutSetting'>): BoardColumns {
  const known = new Map(rows.map((row) => [row.rowId, row]));
  const columns = groups.flatMap((group) => {
    const field = fields.find(({ field }) => field.id === group.fieldId)?.field;
    // A tick is there or not: no row is without one.
    if (!field || (group.isDefault && field.fieldType === FieldType.Checkbox)) return [];
    const isVisible = group.isDefault ? !layoutSetting?.board?.hideUngroupedColumn : group.isVisible;
    const name = nameOf(group, field.fieldType);
    return { group, name, isVisible, rows: group.rowIds.flatMap((id) => known.get(id) ?? []) };
  });
  return {
    shown: columns.filter(({ isVisible }) => isVisible),
    hidden: columns.filter(({ isVisible }) => !isVisible),
  };
}

/** The names that aren't people's own are each core's words; here they are in the person's language. */
function nameOf({ groupId, groupName, isDefault }: Group, fieldType: FieldType): string {
  if (isDefault) return t('board.column.ungrouped');
  if (fieldType !== FieldType.Checkbox) return groupName;
  return isTicked(groupId) ? t('board.column.ticked') : t('board.column.unticked');
}

export const isTicked = (groupId: string): boolean => groupId.endsWith(':Yes');
