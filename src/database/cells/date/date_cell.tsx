import { dateSheet } from '~/notifications/date_picker/mobile_date_picker.tsx';
import { classes } from '~/ui_kit/elements/classes.ts';
import { Told } from '~/ui_kit/elements/told.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { type CellEditor, openCellEditor } from '../cell_editor.ts';
import type { CellProps, EditableCellProps } from '../cell_kind.ts';
import { SheetCell } from '../sheet_cell.tsx';
import { DateCellEditor } from './date_cell_editor.tsx';
import css from './date_value.module.css';
import { DateValue } from './date_value.tsx';
import { useTypedDate } from './typed_date.ts';

const openDateSheet = ({ database, row, field }: CellProps): Promise<void> =>
  openSheet(() => <DateCellEditor database={database} row={row} field={field} />, {
    title: t('grid.field.dateFieldName'),
    label: `${field.field.name}: ${t('grid.field.dateFieldName')}`,
    ...dateSheet,
  });

export const dateEditor: CellEditor = {
  openSheet: openDateSheet,
  loadWide: async () => (await import('./wide/desktop_date_cell_editor.tsx')).desktopDateCellEditor,
};

export function EditableDateCell(props: EditableCellProps) {
  const typed = useTypedDate(props);
  return (
    <SheetCell {...props} onOpen={(...opening) => openCellEditor(dateEditor, props, ...opening)}>
      {typed?.left === undefined ? (
        <DateValue {...props} />
      ) : (
        <span className={classes(typed.isRefused && css.refused)}>
          {typed.left}
          {typed.isRefused && <Told>{t('grid.field.invalidDate')}</Told>}
        </span>
      )}
    </SheetCell>
  );
}
