import { useMemo, useRef } from 'react';
import { classes } from '~/ui_kit/elements/classes.ts';
import { useIsWide } from '~/ui_kit/wide/is_wide.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { type Lift, placeAfter } from '../drag/lift.ts';
import { measures } from '../grid_measures.ts';
import type { FocusedCell } from '../keyboard/use_cell_focus.ts';
import { useSight } from '../sight.ts';
import { GridRow } from './grid_row.tsx';
import css from './grid_rows.module.css';

interface GridRowsProps {
  readonly database: DatabaseController;
  readonly rows: readonly RowInfo[];
  readonly fields: readonly FieldInfo[];
  readonly lift: Lift | undefined;
  readonly isMovable: boolean;
  /** Stays on the page however far away it is scrolled: people may be writing in it. */
  readonly focused: FocusedCell | undefined;
}

/** So many are drawn beyond what is in sight, that people seldom see them come. */
const rowsAround = 6;

/** All rows. Only those in sight are drawn. */
export function GridRows({ database, rows, fields, lift, isMovable, focused }: GridRowsProps) {
  const cellStyle = useIsWide() ? 'desktopGrid' : 'mobileGrid';
  const place = useRef<HTMLTableSectionElement>(null);
  const sight = useSight(place);
  const focusedRow = useMemo(() => indexOf(rows, focused?.rowId), [rows, focused?.rowId]);
  const liftedRow = useMemo(() => indexOf(rows, lift?.id), [rows, lift?.id]);
  const focusedColumn = fields.findIndex(({ field }) => field.id === focused?.fieldId);
  // Somebody else can delete it meanwhile.
  const liftedTo = lift && liftedRow >= 0 ? lift.to : liftedRow;

  const drawn = new Set([focusedRow, liftedRow].filter((index) => index >= 0));
  const end = Math.min(rows.length, sight.endRow + rowsAround);
  for (let place = Math.max(0, sight.firstRow - rowsAround); place < end; place++) {
    drawn.add(placeAfter(place, liftedTo, liftedRow));
  }
  // Always in the same order, as an element that changes places in the page loses focus and motion.
  const indexes = [...drawn].sort((a, b) => a - b);

  return (
    <tbody
      ref={place}
      className={classes(css.rows, lift && css.moving)}
      style={{ blockSize: rows.length * measures.rowHeight }}
    >
      {indexes.map((index) => {
        const row = rows[index]!;
        return (
          <GridRow
            key={row.rowId}
            database={database}
            row={row}
            fields={fields}
            place={placeAfter(index, liftedRow, liftedTo)}
            liftedFrom={index === liftedRow ? lift?.from : undefined}
            isMovable={isMovable}
            cellStyle={cellStyle}
            firstColumn={sight.firstColumn}
            endColumn={sight.endColumn}
            keptColumn={index === focusedRow ? focusedColumn : -1}
          />
        );
      })}
    </tbody>
  );
}

const indexOf = (rows: readonly RowInfo[], id: string | undefined) =>
  id === undefined ? -1 : rows.findIndex(({ rowId }) => rowId === id);
