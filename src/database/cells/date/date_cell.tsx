/*
 * Shows a date cell and ties it to its editors. Opening the cell hands `dateEditor` to
 * `openCellEditor`, along with whatever `SheetCell` passes on.
 */
import { dateSheet } from '~/notifications/date_picker/mobile_date_picker.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { type CellEditor, openCellEditor } from '../cell_editor.ts';
import type { CellProps, EditableCellProps } from '../cell_kind.ts';
import { SheetCell } from '../sheet_cell.tsx';
import { TypedWords } from '../typed_words.tsx';
import { DateCellEditor } from './date_cell_editor.tsx';
import { DateValue } from './date_value.tsx';

/**
 * `dateSheet` is spread last, so its options win over a title or label set here.
 */
const openDateSheet = ({ database, row, field }: CellProps): Promise<void> =>
  openSheet(() => <DateCellEditor database={database} row={row} field={field} />, {
    title: t('grid.field.dateFieldName'),
    label: `${field.field.name}: ${t('grid.field.dateFieldName')}`,
    ...dateSheet,
  });

export const dateEditor: CellEditor = {
  openSheet: openDateSheet,
  // Imported only when called, so the wide editor's code isn't loaded along with the cell.
  loadWide: async () => (await import('./wide/desktop_date_cell_editor.tsx')).desktopDateCellEditor,
};

export const EditableDateCell = (props: EditableCellProps) => (
  <SheetCell {...props} onOpen={(...opening) => openCellEditor(dateEditor, props, ...opening)}>
    <TypedWords cell={props} refusal={t('grid.field.invalidDate')}>
      <DateValue {...props} />
    </TypedWords>
  </SheetCell>
);
