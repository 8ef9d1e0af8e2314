import type { DatabaseViewSettingPB } from '~proto/database_pb.ts';
import {
  type DatabaseFieldChangesetPB,
  type FieldPB,
  type FieldSettingsPB,
  FieldVisibilityPB,
} from '~proto/field_pb.ts';
import type {
  FilterChangesetNotificationPB,
  FilterPB,
  GroupSettingPB,
  SortChangesetNotificationPB,
  SortPB,
} from '~proto/filter_sort_group_pb.ts';
import { type FieldInfo, type FilterInfo, keepEqual, type SortInfo } from './field_info.ts';

/** What the core stores of a view's fields, in lists of their own. */
export interface ViewFields {
  readonly fields: readonly FieldPB[];
  readonly settings: readonly FieldSettingsPB[];
  readonly groupSettings: readonly GroupSettingPB[];
  readonly filters: readonly FilterPB[];
  readonly sorts: readonly SortPB[];
}

export const noFields: ViewFields = { fields: [], settings: [], groupSettings: [], filters: [], sorts: [] };

/** Settings of new fields go in together with them: a hidden one would else show for a moment. */
export function changeFields(
  view: ViewFields,
  { deletedFields, insertedFields, updatedFields }: DatabaseFieldChangesetPB,
  newSettings: readonly FieldSettingsPB[] = [],
): ViewFields {
  const deleted = new Set(deletedFields.map(({ fieldId }) => fieldId));
  const fields = view.fields.filter(({ id }) => !deleted.has(id));
  for (const { field, index } of insertedFields) {
    if (field && !fields.some(({ id }) => id === field.id)) fields.splice(index, 0, field);
  }
  for (const field of updatedFields) replace(fields, field);
  return { ...newSettings.reduce(changeFieldSettings, view), fields };
}

/** A field's own message repeats the column's width, and whether there is one. */
export function changeFieldSettings(view: ViewFields, changed: FieldSettingsPB): ViewFields {
  const { fieldId, width } = changed;
  const visibility = changed.visibility !== FieldVisibilityPB.AlwaysHidden;
  return {
    ...view,
    fields: view.fields.map((field) => (field.id === fieldId ? { ...field, width, visibility } : field)),
    settings: [...view.settings.filter((settings) => settings.fieldId !== fieldId), changed],
  };
}

export function changeFilters(
  view: ViewFields,
  { deleteFilters, insertFilters, updateFilters }: FilterChangesetNotificationPB,
): ViewFields {
  const filters = without(view.filters, deleteFilters);
  for (const filter of insertFilters) if (!has(filters, filter)) filters.push(filter);
  for (const { filterId, filter } of updateFilters) {
    const index = filters.findIndex(({ id }) => id === filterId);
    if (filter) filters.splice(index < 0 ? filters.length : index, 1, filter);
    else if (index >= 0) filters.splice(index, 1);
  }
  return { ...view, filters };
}

export function changeSorts(
  view: ViewFields,
  { deleteSorts, insertSorts, updateSorts }: SortChangesetNotificationPB,
): ViewFields {
  const sorts = without(view.sorts, deleteSorts);
  for (const { sort, index } of insertSorts) if (sort && !has(sorts, sort)) sorts.splice(index, 0, sort);
  for (const sort of updateSorts) if (!replace(sorts, sort)) sorts.push(sort);
  return { ...view, sorts };
}

/** The view's settings as a whole: everything but the fields themselves. */
export const viewSettingOf = ({
  groupSettings,
  filters,
  sorts,
  fieldSettings,
}: DatabaseViewSettingPB): Omit<ViewFields, 'fields'> => ({
  settings: fieldSettings?.items ?? [],
  groupSettings: groupSettings?.items ?? [],
  filters: filters?.items ?? [],
  sorts: sorts?.items ?? [],
});

/** The fields as screens want them. Those that are as before stay the same objects. */
export function fieldInfosOf(view: ViewFields, before: readonly FieldInfo[]): readonly FieldInfo[] {
  const infos = view.fields.map((field): FieldInfo => {
    const isOfField = ({ fieldId }: { fieldId: string }) => fieldId === field.id;
    return {
      field,
      fieldSettings: view.settings.find(isOfField),
      isGroupField: view.groupSettings.some(isOfField),
      hasFilter: view.filters.some((filter) => isOn(filter, field)),
      hasSort: view.sorts.some((sort) => isOn(sort, field)),
    };
  });
  return keepEqual(before, infos, ({ field }) => field.id);
}

export function filterInfosOf(
  { filters }: ViewFields,
  fields: readonly FieldInfo[],
  before: readonly FilterInfo[],
): readonly FilterInfo[] {
  const infos = filters.flatMap((filter) => {
    const fieldInfo = fields.find(({ field }) => isOn(filter, field));
    return fieldInfo ? [{ filter, fieldInfo }] : [];
  });
  return keepEqual(before, infos, ({ filter }) => filter.id);
}

export function sortInfosOf(
  { sorts }: ViewFields,
  fields: readonly FieldInfo[],
  before: readonly SortInfo[],
): readonly SortInfo[] {
  const infos = sorts.flatMap((sort) => {
    const fieldInfo = fields.find(({ field }) => isOn(sort, field));
    return fieldInfo ? [{ sort, fieldInfo }] : [];
  });
  return keepEqual(before, infos, ({ sort }) => sort.id);
}

/** A filter or sort whose field is gone, or has another type by now, doesn't count. */
const isOn = ({ fieldId, fieldType }: FilterPB | SortPB, field: FieldPB) =>
  fieldId === field.id && fieldType === field.fieldType;

interface WithId {
  readonly id: string;
}

const has = (list: readonly WithId[], { id }: WithId) => list.some((item) => item.id === id);

function without<Item extends WithId>(list: readonly Item[], gone: readonly WithId[]): Item[] {
  return list.filter((item) => !has(gone, item));
}

/** Puts the item in the place of the one with its id, and says whether there was one. */
function replace<Item extends WithId>(list: Item[], item: Item): boolean {
  const index = list.findIndex(({ id }) => id === item.id);
  if (index >= 0) list[index] = item;
  return index >= 0;
}
