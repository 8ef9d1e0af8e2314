import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';

const blue = '#beccff';
const violet = '#cabdff';
const pink = '#ffb9ef';
const yellow = '#fdeda7';
const green = '#98f4cd';

/** What people know the types by, in the order in which they choose from them. Related ones share a colour. */
const looks = [
  { type: FieldType.RichText, name: 'grid.field.textFieldName', color: blue },
  { type: FieldType.Number, name: 'grid.field.numberFieldName', color: violet },
  { type: FieldType.URL, name: 'grid.field.urlFieldName', color: pink },
  { type: FieldType.SingleSelect, name: 'grid.field.singleSelectFieldName', color: blue },
  { type: FieldType.MultiSelect, name: 'grid.field.multiSelectFieldName', color: blue },
  { type: FieldType.DateTime, name: 'grid.field.dateFieldName', color: yellow },
  { type: FieldType.LastEditedTime, name: 'grid.field.updatedAtFieldName', color: yellow },
  { type: FieldType.CreatedTime, name: 'grid.field.createdAtFieldName', color: yellow },
  { type: FieldType.Checkbox, name: 'grid.field.checkboxFieldName', color: green },
  { type: FieldType.Checklist, name: 'grid.field.checklistFieldName', color: green },
] as const;

type Look = (typeof looks)[number];
/** A type that isn't listed above fails the type check here. */
const lookOf: Record<FieldType, Look> = Object.fromEntries(looks.map((look) => [look.type, look])) as Record<
  Look['type'],
  Look
>;

export const fieldTypePickerOrder: readonly FieldType[] = looks.map(({ type }) => type);

export const fieldTypeDisplayName = (type: FieldType): string => t(lookOf[type].name);
/** What a field is called until somebody names it: without the places where a tile may break the word. */
export const unnamedFieldName = (type: FieldType): string =>
  fieldTypeDisplayName(type).replace(/[\u00ad\u200b]/g, '');
export const fieldTypeColor = (type: FieldType): string => lookOf[type].color;
