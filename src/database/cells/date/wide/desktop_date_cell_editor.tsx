import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { DesktopDatePicker } from '~/notifications/date_picker/wide/desktop_date_picker.tsx';
import { FieldType } from '~proto/field_pb.ts';
import { DateFormatPB } from '~proto/type_option_pb.ts';
import type { WideCellEditor, WideCellEditorProps } from '../../cell_editor.ts';
import { useCellDate } from '../date_cell_editor.tsx';

function DesktopDateCellEditor({ isWritten, onLeft, ...cell }: WideCellEditorProps) {
  const { dateFormat = DateFormatPB.Friendly } = readTypeOption(cell.field.field, FieldType.DateTime) ?? {};
  return (
    <DesktopDatePicker {...useCellDate(cell)} dateFormat={dateFormat} isWritten={isWritten} onLeft={onLeft} />
  );
}

export const desktopDateCellEditor: WideCellEditor = {
  Editor: DesktopDateCellEditor,
  width: 260,
  maxHeight: 620,
};
