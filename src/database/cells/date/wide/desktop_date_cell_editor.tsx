import { DesktopDatePicker } from '~/notifications/date_picker/wide/desktop_date_picker.tsx';
import type { WideCellEditor } from '../../cell_editor.ts';
import type { CellProps } from '../../cell_kind.ts';
import { useCellDate } from '../date_cell_editor.tsx';

const DesktopDateCellEditor = (cell: CellProps) => <DesktopDatePicker {...useCellDate(cell)} />;

export const desktopDateCellEditor: WideCellEditor = {
  Editor: DesktopDateCellEditor,
  width: 260,
  maxHeight: 620,
};
