import { type TextKey, t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';

const blue = '#beccff';
const violet = '#cabdff';
const pink = '#ffb9ef';
const yellow = '#fdeda7';
const green = '#98f4cd';

/** What people know the types by. Related ones share a colour. */
const looks: Record<FieldType, { readonly name: TextKey; readonly color: string }> = {
  [FieldType.RichText]: { name: 'grid.field.textFieldName', color: blue },
  [FieldType.Number]: { name: 'grid.field.numberFieldName', color: violet },
  [FieldType.DateTime]: { name: 'grid.field.dateFieldName', color: yellow },
  [FieldType.SingleSelect]: { name: 'grid.field.singleSelectFieldName', color: blue },
  [FieldType.MultiSelect]: { name: 'grid.field.multiSelectFieldName', color: blue },
  [FieldType.Checkbox]: { name: 'grid.field.checkboxFieldName', color: green },
  [FieldType.URL]: { name: 'grid.field.urlFieldName', color: pink },
  [FieldType.Checklist]: { name: 'grid.field.checklistFieldName', color: green },
  [FieldType.LastEditedTime]: { name: 'grid.field.updatedAtFieldName', color: yellow },
  [FieldType.CreatedTime]: { name: 'grid.field.createdAtFieldName', color: yellow },
};

export const fieldTypeDisplayName = (type: FieldType): string => t(looks[type].name);
/** What a field is called until somebody names it: without the places where a tile may break the word. */
export const unnamedFieldName = (type: FieldType): string =>
  fieldTypeDisplayName(type).replace(/[\u00ad\u200b]/g, '');
export const fieldTypeColor = (type: FieldType): string => looks[type].color;

/** The types as people choose from them. */
export const fieldTypePickerOrder = [
  FieldType.RichText,
  FieldType.Number,
  FieldType.URL,
  FieldType.SingleSelect,
  FieldType.MultiSelect,
  FieldType.DateTime,
  FieldType.LastEditedTime,
  FieldType.CreatedTime,
  FieldType.Checkbox,
  FieldType.Checklist,
];
