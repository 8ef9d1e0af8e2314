import { FieldType } from '~proto/field_pb.ts';
import { useCellData } from '../../core/use_database.ts';
import { CellFrame } from '../cell_frame.tsx';
import type { EditableCellProps } from '../cell_kind.ts';

/** When the row was made or last changed. Only the core writes it. */
export function EditableTimestampCell({ database, field, row, style }: EditableCellProps) {
  const cell = { rowId: row.rowId, fieldId: field.field.id };
  const time = useCellData(database, cell, FieldType.CreatedTime, FieldType.LastEditedTime);
  return <CellFrame style={style}>{time?.dateTime}</CellFrame>;
}
