import { FieldType } from '~proto/field_pb.ts';
import { useCellData } from '../../core/use_database.ts';
import { CellFrame } from '../cell_frame.tsx';
import type { EditableCellProps } from '../cell_kind.ts';
import css from './select_option_cell.module.css';
import { SelectOptionTag } from './select_option_tag.tsx';

export function EditableSelectOptionCell({ database, field, row, style }: EditableCellProps) {
  const cell = { rowId: row.rowId, fieldId: field.field.id };
  const chosen = useCellData(database, cell, FieldType.SingleSelect, FieldType.MultiSelect)?.selectOptions;
  return (
    <CellFrame style={style}>
      {chosen?.length ? (
        <span className={css.tags}>
          {chosen.map((option) => (
            <SelectOptionTag key={option.id} option={option} />
          ))}
        </span>
      ) : undefined}
    </CellFrame>
  );
}
