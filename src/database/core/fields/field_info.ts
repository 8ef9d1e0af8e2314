import { equals } from '~/base/equals.ts';
import { type FieldPB, type FieldSettingsPB, FieldVisibilityPB } from '~proto/field_pb.ts';
import type { FilterPB, SortPB } from '~proto/filter_sort_group_pb.ts';

/** A field as one view shows it. */
export interface FieldInfo {
  readonly field: FieldPB;
  /** Absent for a field whose settings can't be read. */
  readonly fieldSettings: FieldSettingsPB | undefined;
  readonly isGroupField: boolean;
  readonly hasFilter: boolean;
  readonly hasSort: boolean;
}

export interface FilterInfo {
  readonly filter: FilterPB;
  readonly fieldInfo: FieldInfo;
}

export interface SortInfo {
  readonly sort: SortPB;
  readonly fieldInfo: FieldInfo;
}

/** Whether the view has a column for the field, and a row a property. One without settings has. */
export const isVisible = ({ fieldSettings }: FieldInfo): boolean =>
  fieldSettings?.visibility !== FieldVisibilityPB.AlwaysHidden;

/** The new records, each that says the same as before being the same object: nothing is drawn again for it. */
export function keepEqual<Item extends object>(
  before: readonly Item[],
  after: readonly Item[],
  idOf: (item: Item) => string,
): readonly Item[] {
  const known = new Map(before.map((item) => [idOf(item), item]));
  const kept = after.map((item) => {
    const old = known.get(idOf(item));
    return old && equals(old, item) ? old : item;
  });
  return kept.length === before.length && kept.every((item, index) => item === before[index]) ? before : kept;
}
