import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import { FieldType } from '~proto/field_pb.ts';
import type { CellKind } from './cell_kind.ts';
import { EditableCheckboxCell } from './checkbox/checkbox_cell.tsx';
import { EditableChecklistCell } from './checklist/checklist_cell.tsx';
import { EditableDateCell } from './date/date_cell.tsx';
import { EditableTimestampCell } from './date/timestamp_cell.tsx';
import { EditableNumberCell } from './number/number_cell.tsx';
import { EditableSelectOptionCell } from './select_option/select_option_cell.tsx';
import { EditableTextCell } from './text/text_cell.tsx';
import { EditableURLCell } from './url/url_cell.tsx';

/** All types of field. A new one is a row here. */
export const cellKinds: Record<FieldType, CellKind> = {
  [FieldType.RichText]: { icon: '16x/text', Editable: EditableTextCell },
  [FieldType.Number]: { icon: '16x/number', Editable: EditableNumberCell },
  [FieldType.DateTime]: { icon: '16x/date', Editable: EditableDateCell },
  [FieldType.SingleSelect]: { icon: '16x/single_select', Editable: EditableSelectOptionCell },
  [FieldType.MultiSelect]: { icon: '16x/multiselect', Editable: EditableSelectOptionCell },
  [FieldType.Checkbox]: { icon: '16x/checkbox', Editable: EditableCheckboxCell },
  [FieldType.URL]: { icon: '16x/url', Editable: EditableURLCell },
  [FieldType.Checklist]: { icon: '16x/checklist', Editable: EditableChecklistCell },
  [FieldType.LastEditedTime]: { icon: '16x/last_modified', Editable: EditableTimestampCell },
  [FieldType.CreatedTime]: { icon: '16x/created_at', Editable: EditableTimestampCell },
};

export const fieldTypeIcon = (fieldType: FieldType): IconName => cellKinds[fieldType].icon;
