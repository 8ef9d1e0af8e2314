import { memo } from 'react';
import { useReorderItem } from '~/ui_kit/drag/use_reorder_item.ts';
import { isInOpenText } from '~/ui_kit/elements/open_text.ts';
import type { CellAction, EditableCellStyle } from '../../../cells/cell_kind.ts';
import { cellKinds } from '../../../cells/cell_kinds.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { openRowActions } from '../../row/row_actions.tsx';
import { rowName } from '../../row/row_name.ts';
import { GridCell } from './grid_cell.tsx';
import css from './grid_row.module.css';

interface GridRowProps {
  readonly database: DatabaseController;
  readonly row: RowInfo;
  /** Those with a column, in their order. */
  readonly fields: readonly FieldInfo[];
  /** Its number in the order that is shown. */
  readonly place: number;
  /** Where it begins, in pixels; while it is dragged, where it was lifted. */
  readonly start: number;
  readonly isLifted: boolean;
  readonly isMovable: boolean;
  readonly cellStyle: EditableCellStyle;
  readonly firstColumn: number;
  readonly endColumn: number;
  /** A column that is drawn wherever the grid is scrolled to, as it has the focus. */
  readonly keptColumn: number;
}

/** What the cell offers in which something was held. */
function actionOfCell(
  place: Element,
  database: DatabaseController,
  row: RowInfo,
  fields: readonly FieldInfo[],
): CellAction | undefined {
  const field = fields[Number(place.closest('td')?.ariaColIndex) - 1];
  return field && cellKinds[field.field.fieldType].actionFor?.({ database, row, field });
}

/** So many columns are drawn beyond those in sight, that people seldom see them come. */
const columnsAround = 1;
/** So many have an empty place, which costs little and lets focus and screen readers go there. */
const placesAround = 4;

/** One row, with the cells that are in sight. */
export const GridRow = memo(function GridRow(props: GridRowProps) {
  const { database, row, fields, place, start, isLifted, isMovable, firstColumn, endColumn, keptColumn } =
    props;
  const openActions = (place: Element) => {
    // Under a mouse a click does it already.
    const ofCell = props.cellStyle === 'mobileGrid' && actionOfCell(place, database, row, fields);
    void openRowActions(database, row.rowId, place, ofCell || undefined);
  };
  const drag = useReorderItem({
    kind: 'row',
    list: 'rows',
    id: row.rowId,
    nameOf: () => rowName(database, row),
    canMove: isMovable,
    onHeld: openActions,
  });
  const isNear = (column: number, around: number) =>
    (column >= firstColumn - around && column < endColumn + around) || column === keptColumn;
  const columns = fields.flatMap((_, column) => (isNear(column, placesAround) ? column : []));
  return (
    <tr
      ref={drag.ref}
      aria-rowindex={place + 2}
      data-id={row.rowId}
      className={css.row}
      data-lifted={isLifted ? '' : undefined}
      style={{ insetBlockStart: start, ...drag.style }}
      {...drag.listeners}
      onContextMenu={(event) => {
        if (isInOpenText(event)) return;
        event.preventDefault();
        // A finger that rests on a row lifts it first, where it can be moved.
        const isLifting = isMovable && (event.nativeEvent as PointerEvent).pointerType === 'touch';
        if (!isLifting) openActions(event.target as Element);
      }}
    >
      {columns.map((column, drawn) => (
        <GridCell
          key={fields[column]!.field.id}
          ref={column === 0 ? drag.handleRef : undefined}
          describedBy={column === 0 ? drag.describedBy : undefined}
          isLifted={isLifted}
          database={database}
          row={row}
          field={fields[column]!}
          column={column}
          style={props.cellStyle}
          isInSight={isNear(column, columnsAround)}
          gap={column - (columns[drawn - 1] ?? -1) - 1}
        />
      ))}
    </tr>
  );
});
