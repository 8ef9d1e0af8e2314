import type { EditableCellProps } from '../cell_kind.ts';
import { SheetCell } from '../sheet_cell.tsx';
import { ChecklistValue } from './checklist_value.tsx';
import { openChecklistSheet } from './mobile_checklist_cell_editor.tsx';

export const EditableChecklistCell = (props: EditableCellProps) => (
  <SheetCell {...props} onOpen={() => void openChecklistSheet(props)}>
    <ChecklistValue {...props} />
  </SheetCell>
);
