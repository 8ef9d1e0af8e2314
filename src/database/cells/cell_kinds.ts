/*
 * Maps each type of field to the parts that draw and edit its cells, so that grids, cards and row
 * pages can look a type up instead of branching on it. Text, number, checkbox and link cells are
 * `written` in their place, while date, select and checklist cells bring an `editor` that opens
 * from them. The two timestamps have only a `Value`, so a tap on them does nothing. As a Record
 * over FieldType, the table doesn't compile while a type lacks its entry.
 */
import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import { FieldType } from '~proto/field_pb.ts';
import type { CellKind } from './cell_kind.ts';
import {
  CardCheckboxCell,
  CheckboxValue,
  EditableCheckboxCell,
  writtenTick,
} from './checkbox/checkbox_cell.tsx';
import { checklistEditor, EditableChecklistCell } from './checklist/checklist_cell.tsx';
import { ChecklistValue } from './checklist/checklist_value.tsx';
import { dateEditor, EditableDateCell } from './date/date_cell.tsx';
import { DateValue } from './date/date_value.tsx';
import { TimestampValue } from './date/timestamp_value.tsx';
import { EditableNumberCell, NumberValue, writtenNumber } from './number/number_cell.tsx';
import { EditableSelectOptionCell, selectOptionEditor } from './select_option/select_option_cell.tsx';
import { SelectOptionValue } from './select_option/select_option_value.tsx';
import { CardTextCell, EditableTextCell, TextValue, writtenText } from './text/text_cell.tsx';
import { EditableURLCell, editLinkAction, writtenURL } from './url/url_cell.tsx';
import { URLValue } from './url/url_value.tsx';

/** All types of field. */
export const cellKinds: Record<FieldType, CellKind> = {
  [FieldType.RichText]: {
    icon: '16x/text',
    Value: TextValue,
    Editable: EditableTextCell,
    written: writtenText,
    Card: CardTextCell,
  },
  [FieldType.Number]: {
    icon: '16x/number',
    Value: NumberValue,
    Editable: EditableNumberCell,
    written: writtenNumber,
  },
  [FieldType.DateTime]: {
    icon: '16x/date',
    Value: DateValue,
    Editable: EditableDateCell,
    editor: dateEditor,
  },
  [FieldType.SingleSelect]: {
    icon: '16x/single_select',
    Value: SelectOptionValue,
    Editable: EditableSelectOptionCell,
    editor: selectOptionEditor,
  },
  [FieldType.MultiSelect]: {
    icon: '16x/multiselect',
    Value: SelectOptionValue,
    Editable: EditableSelectOptionCell,
    editor: selectOptionEditor,
  },
  [FieldType.Checkbox]: {
    icon: '16x/checkbox',
    Value: CheckboxValue,
    Editable: EditableCheckboxCell,
    hasBox: true,
    written: writtenTick,
    Card: CardCheckboxCell,
  },
  [FieldType.URL]: {
    icon: '16x/url',
    Value: URLValue,
    Editable: EditableURLCell,
    written: writtenURL,
    actionFor: editLinkAction,
  },
  [FieldType.Checklist]: {
    icon: '16x/checklist',
    Value: ChecklistValue,
    Editable: EditableChecklistCell,
    editor: checklistEditor,
  },
  [FieldType.LastEditedTime]: { icon: '16x/last_modified', Value: TimestampValue },
  [FieldType.CreatedTime]: { icon: '16x/created_at', Value: TimestampValue },
};

/**
 * The table has an entry for each member of FieldType, so no fallback is needed. A number outside
 * the enum would throw here.
 */
export const fieldTypeIcon = (fieldType: FieldType): IconName => cellKinds[fieldType].icon;

/** Brings what a wide window edits cells with, so that it is there before the first click. */
export function loadWideEditors(): void {
  // Nothing waits for the loading, and each failure is swallowed by itself, so one editor that
  // can't be fetched neither stops the others nor becomes an unhandled rejection. Both select
  // types share an editor, whose `loadWide` is therefore called twice.
  for (const { editor } of Object.values(cellKinds)) editor?.loadWide().catch(() => {});
}
