import { FieldType } from '~proto/field_pb.ts';
import { useCellData } from '../../core/use_database.ts';
import { CellFrame } from '../cell_frame.tsx';
import type { EditableCellProps } from '../cell_kind.ts';
import css from './url_cell.module.css';

export function EditableURLCell({ database, field, row, style }: EditableCellProps) {
  const cell = { rowId: row.rowId, fieldId: field.field.id };
  const content = useCellData(database, cell, FieldType.URL)?.content;
  return <CellFrame style={style}>{content && <span className={css.link}>{content}</span>}</CellFrame>;
}
