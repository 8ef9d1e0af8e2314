/*
 * Joins the checklist's progress display to its two editors, the sheet and the wide one, and opens
 * them through openCellEditor.
 */
import { type CellEditor, openCellEditor } from '../cell_editor.ts';
import type { EditableCellProps } from '../cell_kind.ts';
import { SheetCell } from '../sheet_cell.tsx';
import { ChecklistValue } from './checklist_value.tsx';
import { openChecklistSheet } from './mobile_checklist_cell_editor.tsx';

export const checklistEditor: CellEditor = {
  openSheet: openChecklistSheet,
  // The import runs when this is called, so the wide editor's code isn't loaded along with the
  // cell.
  loadWide: async () => (await import('./wide/checklist_cell_editor.tsx')).checklistCellEditor,
  beginsWithText: true,
};

export const EditableChecklistCell = (props: EditableCellProps) => (
  <SheetCell {...props} onOpen={(...opening) => openCellEditor(checklistEditor, props, ...opening)}>
    <ChecklistValue {...props} />
  </SheetCell>
);
