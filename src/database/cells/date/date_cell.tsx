import { useImperativeHandle } from 'react';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { CellFrame } from '../cell_frame.tsx';
import type { CellProps, EditableCellProps } from '../cell_kind.ts';
import { DateCellEditor } from './date_cell_editor.tsx';
import { DateValue } from './date_value.tsx';

/** A tap on the date opens its sheet. */
export function EditableDateCell(props: EditableCellProps) {
  const { ref, style } = props;
  useImperativeHandle(ref, () => ({ requestFocus: () => void openDateSheet(props) }));
  return (
    <CellFrame style={style}>
      <DateValue {...props} />
    </CellFrame>
  );
}

const openDateSheet = ({ database, row, field }: CellProps) =>
  openSheet(() => <DateCellEditor database={database} row={row} field={field} />, {
    title: t('grid.field.dateFieldName'),
    withDragHandle: true,
    withHeader: true,
    withCloseButton: true,
    draggable: true,
    startFraction: 0.7,
    minFraction: 0.4,
    maxFraction: 1,
  });
