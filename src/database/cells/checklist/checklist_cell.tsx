import { FieldType } from '~proto/field_pb.ts';
import { useCellData } from '../../core/use_database.ts';
import { CellFrame } from '../cell_frame.tsx';
import type { EditableCellProps } from '../cell_kind.ts';

export function EditableChecklistCell({ database, field, row, style }: EditableCellProps) {
  const cell = { rowId: row.rowId, fieldId: field.field.id };
  const tasks = useCellData(database, cell, FieldType.Checklist);
  return (
    <CellFrame style={style}>
      {tasks?.options.length ? `${Math.round(tasks.percentage * 100)}%` : ''}
    </CellFrame>
  );
}
