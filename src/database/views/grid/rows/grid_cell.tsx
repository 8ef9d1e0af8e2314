import { memo, type Ref, useRef } from 'react';
import { FieldType } from '~proto/field_pb.ts';
import type { CellHandle, EditableCellStyle } from '../../../cells/cell_kind.ts';
import { cellKinds } from '../../../cells/cell_kinds.ts';
import { EditableCell } from '../../../cells/editable_cell.tsx';
import { cellValue } from '../../../core/cells/cell_data.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { openRow } from '../../row/open_row.ts';
import { measures } from '../grid_measures.ts';
import css from './grid_row.module.css';

interface GridCellProps {
  readonly database: DatabaseController;
  readonly row: RowInfo;
  readonly field: FieldInfo;
  readonly column: number;
  readonly style: EditableCellStyle;
  /** Otherwise its place is there and empty. */
  readonly isInSight: boolean;
  /** Columns between this cell and the one before it that aren't drawn. */
  readonly gap: number;
  /** Its row follows the arrow keys or a finger. */
  readonly isLifted: boolean;
  /** For the cell by which the keyboard lifts the row: the text that tells how. */
  readonly describedBy?: string | undefined;
  readonly ref?: Ref<HTMLTableCellElement>;
}

/** The place of a cell: shows whether it has the focus, and turns taps into what its type makes of them. */
export const GridCell = memo(function GridCell({
  database,
  row,
  field,
  column,
  style,
  isInSight,
  gap,
  isLifted,
  describedBy,
  ref,
}: GridCellProps) {
  const cell = useRef<CellHandle>(null);
  /** A row is opened by its name, and named on its own page. */
  const use = () => {
    if (field.field.isPrimary) void openRow({ viewId: database.viewId, rowId: row.rowId });
    else cell.current?.requestFocus();
  };
  return (
    <td
      ref={ref}
      tabIndex={-1}
      aria-colindex={column + 1}
      aria-describedby={describedBy}
      className={css.cell}
      style={gap ? { marginInlineStart: gap * measures.columnWidth } : undefined}
      onClick={({ currentTarget, target }) => {
        const { activeElement } = document;
        const isEdited = activeElement !== currentTarget && currentTarget.contains(activeElement);
        // What opens from a cell lies elsewhere on the page, and keeps its taps.
        if (isEdited || !currentTarget.contains(target as Node)) return;
        // A document around the table keeps the focus in its text. It has to come back here.
        currentTarget.focus({ preventScroll: true });
        use();
      }}
      onCopy={(event) => {
        const held = database.cells.get({ rowId: row.rowId, fieldId: field.field.id });
        const text = cellValue(held, [FieldType.URL])?.content ?? held?.value;
        if (event.target !== event.currentTarget || typeof text !== 'string' || !text) return;
        event.preventDefault();
        event.clipboardData.setData('text/plain', text);
      }}
      onKeyDown={(event) => {
        const { currentTarget, target, key, nativeEvent } = event;
        if (isLifted) return;
        if (target !== currentTarget) {
          // What ends the writing leads back to the cell, and the arrow keys go on from there.
          if ((key === 'Enter' || key === 'Escape') && !nativeEvent.isComposing) currentTarget.focus();
        } else if (key === 'Enter' || (key === ' ' && !describedBy)) {
          // The field that opens would take the key for typing.
          event.preventDefault();
          const action =
            style === 'mobileGrid' &&
            key === 'Enter' &&
            cellKinds[field.field.fieldType].actionFor?.({ database, row, field });
          if (action) action.onTap();
          else use();
        }
      }}
    >
      {isInSight && <EditableCell ref={cell} database={database} row={row} field={field} style={style} />}
    </td>
  );
});
