import { FieldType } from '~proto/field_pb.ts';
import { useCellData } from '../../core/use_database.ts';
import { CellFrame } from '../cell_frame.tsx';
import type { EditableCellProps } from '../cell_kind.ts';

export function EditableNumberCell({ database, field, row, style }: EditableCellProps) {
  const cell = { rowId: row.rowId, fieldId: field.field.id };
  return <CellFrame style={style}>{useCellData(database, cell, FieldType.Number)}</CellFrame>;
}
