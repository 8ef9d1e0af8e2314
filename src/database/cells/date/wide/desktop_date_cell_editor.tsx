/*
 * Edits a cell's date in a picker that also takes typed words. While the editor is there, words go
 * to writeDateInWords, whose answer tells the picker whether they were a date. Words that were
 * left unread go to leaveTypedDate, or to dropTypedDate when they are empty.
 */
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { DesktopDatePicker } from '~/notifications/date_picker/wide/desktop_date_picker.tsx';
import { useKeptWords } from '~/ui_kit/draft_text_field/use_draft.ts';
import { FieldType } from '~proto/field_pb.ts';
import { DateFormatPB } from '~proto/type_option_pb.ts';
import type { WideCellEditor, WideCellEditorProps } from '../../cell_editor.ts';
import { textPlaceOf } from '../../ids_of_cell.ts';
import { useCellDate } from '../date_cell_editor.tsx';
import { dropTypedDate, leaveTypedDate, writeDateInWords } from './date_in_words.ts';

function DesktopDateCellEditor({ isWritten, onLeft, ...cell }: WideCellEditorProps) {
  // The default stands in both when the field has no type option to read and when that names no
  // format.
  const { dateFormat = DateFormatPB.Friendly } = readTypeOption(cell.field.field, FieldType.DateTime) ?? {};
  // Words kept from an earlier try count as written from the start.
  const refused = useKeptWords(textPlaceOf(cell));
  return (
    <DesktopDatePicker
      {...useCellDate(cell)}
      dateFormat={dateFormat}
      isWritten={isWritten || refused !== undefined}
      onWords={(end, words) => writeDateInWords(cell, end, words)}
      refused={refused?.left}
      onUnread={(words) => (words ? leaveTypedDate(cell, words) : dropTypedDate(cell))}
      onLeft={onLeft}
    />
  );
}

export const desktopDateCellEditor: WideCellEditor = {
  Editor: DesktopDateCellEditor,
  width: 260,
  maxHeight: 620,
};
