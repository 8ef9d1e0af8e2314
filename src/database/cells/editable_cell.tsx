import { memo } from 'react';
import type { EditableCellProps } from './cell_kind.ts';
import { cellKinds } from './cell_kinds.ts';

/**
 * A cell as its field's type shows and edits it. It fills the place around it, which hands taps on through
 * the `ref`. It is drawn again when this cell, its row's icon or its field changes.
 */
export const EditableCell = memo(function EditableCell(props: EditableCellProps) {
  const { field, row } = props;
  const { Editable } = cellKinds[field.field.fieldType];
  // What is being typed belongs to one cell.
  return <Editable key={`${row.rowId}:${field.field.id}`} {...props} />;
});
