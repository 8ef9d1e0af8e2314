/*
 * Ties the display of a select cell to its editors. A tap on the cell goes through SheetCell to
 * openCellEditor, together with the editor description, which has one way to open a sheet and
 * another to load the wide editor. In a mobile row's detail the value is followed by an arrow and,
 * where nothing is chosen, a placeholder.
 */
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { unread } from '../../core/cells/cell_data.ts';
import { useCellData } from '../../core/use_database.ts';
import { type CellEditor, openCellEditor } from '../cell_editor.ts';
import type { CellProps, EditableCellProps } from '../cell_kind.ts';
import { SheetCell } from '../sheet_cell.tsx';
import { openSelectOptionSheet } from './mobile_select_option_editor.tsx';
import css from './select_option.module.css';
import { SelectOptionValue } from './select_option_value.tsx';

export const selectOptionEditor: CellEditor = {
  openSheet: openSelectOptionSheet,
  // The dynamic import keeps the wide editor's code from being loaded until this is called.
  loadWide: async () => (await import('./wide/select_option_cell_editor.tsx')).selectOptionCellEditor,
  beginsWithText: true,
};

export const EditableSelectOptionCell = (props: EditableCellProps) => (
  <SheetCell {...props} onOpen={(...opening) => openCellEditor(selectOptionEditor, props, ...opening)}>
    <SelectOptionValue {...props} />
    {props.style === 'mobileRowDetail' && <OpeningMark {...props} />}
  </SheetCell>
);

/** Tells that there is a choice, and that none has been made. */
function OpeningMark(cell: CellProps) {
  // As long as the cell is unread, no placeholder is shown, since it isn't known yet whether
  // options are chosen. Missing data and an empty list both count as no choice.
  const held = useCellData(cell, FieldType.SingleSelect, FieldType.MultiSelect);
  return (
    <>
      {held !== unread && !held?.selectOptions.length && (
        <span className={css.empty}>{t('grid.row.textPlaceholder')}</span>
      )}
      <SvgIcon icon="16x/arrow_down" size={20} className={css.arrow} />
    </>
  );
}
