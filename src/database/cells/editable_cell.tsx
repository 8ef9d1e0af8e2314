import { memo } from 'react';
import { CellFrame } from './cell_frame.tsx';
import type { EditableCellProps } from './cell_kind.ts';
import { cellKinds } from './cell_kinds.ts';

/**
 * A cell as its field's type shows and edits it. It fills the place around it, which hands taps on through
 * the `ref`. It is drawn again when this cell, its row's record or its field changes.
 */
export const EditableCell = memo(function EditableCell(props: EditableCellProps) {
  const { field, row, style } = props;
  const { Editable, Value } = cellKinds[field.field.fieldType];
  // What is being typed belongs to one cell.
  if (Editable) return <Editable key={`${row.rowId}:${field.field.id}`} {...props} />;
  return (
    <CellFrame style={style}>
      <Value {...props} />
    </CellFrame>
  );
});
