import { memo, useState } from 'react';
import { useReorderItem } from '~/ui_kit/drag/use_reorder_item.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { CellAction, EditableCellStyle } from '../../../cells/cell_kind.ts';
import { cellKinds } from '../../../cells/cell_kinds.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { openRow } from '../../row/open_row.ts';
import { openRowActions } from '../../row/row_actions.tsx';
import { rowName } from '../../row/row_name.ts';
import { isInWriting } from '../field/key_field.tsx';
import type { CellKeys } from '../keyboard/use_grid_keys.ts';
import { GridCell } from './grid_cell.tsx';
import css from './grid_row.module.css';
import { RowHandle } from './row_handle.tsx';

interface GridRowProps {
  readonly database: DatabaseController;
  readonly row: RowInfo;
  /** Those with a column, in their order. */
  readonly fields: readonly FieldInfo[];
  /** Its number in the order that is shown. */
  readonly place: number;
  /** Where it begins, in pixels; while it is dragged, where it was lifted. */
  readonly start: number;
  readonly height: number;
  readonly isLifted: boolean;
  readonly isMovable: boolean;
  readonly cellStyle: EditableCellStyle;
  /** A mouse holds the row by its handle. Without one it is held anywhere. */
  readonly hasHandle: boolean;
  readonly firstColumn: number;
  readonly endColumn: number;
  /** The column that the keys are in. It is drawn wherever the grid is scrolled to. */
  readonly selectedColumn: number;
  readonly keys: CellKeys;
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
  const { database, row, fields, place, start, height, isLifted, isMovable, cellStyle, hasHandle } = props;
  const { firstColumn, endColumn, selectedColumn } = props;
  const [isUnderMouse, setUnderMouse] = useState(false);
  /** moves: asked to by the menu, the keys then do it. */
  const [menu, setMenu] = useState<'open' | 'moves'>();
  const open = () => void openRow({ viewId: database.viewId, rowId: row.rowId });
  const openMenu = async (place: Element, isByKeys = false) => {
    const ofCell = cellStyle === 'mobileGrid' && actionOfCell(place, database, row, fields);
    const opening: CellAction = { icon: '16x/full_view', label: t('grid.row.open'), onTap: open };
    setMenu('open');
    await openRowActions(database, row.rowId, place.closest('td') ?? place, {
      first: [...(ofCell ? [ofCell] : []), ...(hasHandle ? [opening] : [])],
      onMove: isByKeys && hasHandle ? () => setMenu('moves') : undefined,
    });
    setMenu((now) => (now === 'open' ? undefined : now));
  };
  // The same for good: another one would draw all cells again.
  const [menuOpener] = useState(() => {
    const opener = {
      open: openMenu,
      openAt: (place: Element, isByKeys?: boolean) => void opener.open(place, isByKeys),
    };
    return opener;
  });
  menuOpener.open = openMenu;
  const openMenuAt = menuOpener.openAt;

  const drag = useReorderItem({
    kind: 'row',
    list: 'rows',
    id: row.rowId,
    nameOf: () => rowName(database, row),
    canMove: isMovable,
    onHeld: (place) => openMenuAt(place),
  });
  const { onTouchStart, ...byHandle } = drag.listeners ?? {};
  const isNear = (column: number, around: number) =>
    (column >= firstColumn - around && column < endColumn + around) || column === selectedColumn;
  const columns = fields.flatMap((_, column) => (isNear(column, placesAround) ? column : []));
  return (
    <tr
      ref={drag.ref}
      aria-rowindex={place + 2}
      data-id={row.rowId}
      className={css.row}
      data-lifted={isLifted ? '' : undefined}
      data-marked={menu === 'open' || undefined}
      style={{ insetBlockStart: start, blockSize: height, ...drag.style }}
      {...(hasHandle ? { onTouchStart } : drag.listeners)}
      onPointerEnter={hasHandle ? ({ pointerType }) => setUnderMouse(pointerType === 'mouse') : undefined}
      onPointerLeave={hasHandle ? () => setUnderMouse(false) : undefined}
      onContextMenu={(event) => {
        if (isInWriting(event)) return;
        event.preventDefault();
        // A finger that rests on a row lifts it first, where it can be moved.
        const isLifting = isMovable && (event.nativeEvent as PointerEvent).pointerType === 'touch';
        if (!isLifting) openMenuAt(event.target as Element);
      }}
    >
      {columns.map((column, drawn) => (
        <GridCell
          key={fields[column]!.field.id}
          ref={column === 0 && !hasHandle ? drag.handleRef : undefined}
          describedBy={column === 0 && !hasHandle ? drag.describedBy : undefined}
          database={database}
          row={row}
          field={fields[column]!}
          column={column}
          style={cellStyle}
          isInSight={isNear(column, columnsAround)}
          isSelected={column === selectedColumn}
          isUnderMouse={isUnderMouse && column === 0}
          keys={props.keys}
          onMenu={openMenuAt}
          gap={column - (columns[drawn - 1] ?? -1) - 1}
        />
      ))}
      {hasHandle && (isUnderMouse || menu || isLifted) && (
        <RowHandle
          ref={drag.handleRef}
          isAskedToMove={menu === 'moves'}
          onMoving={() => setMenu(undefined)}
          {...byHandle}
          onClick={({ currentTarget }) => openMenuAt(currentTarget)}
        />
      )}
    </tr>
  );
});
