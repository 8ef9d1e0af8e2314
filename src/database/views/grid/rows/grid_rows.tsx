/*
 * Draws the rows of a table that are in sight, plus the selected and the lifted one, each placed
 * by a pixel start taken from a shared store of row heights. Cells report the height of their
 * content through a context. The report changes that store in place, and a counter then draws the
 * rows again with new starts. If a row above the scroller's visible part grew, the scroll position
 * is moved by the same amount once the new starts are in the page.
 */
import { type RefObject, useCallback, useLayoutEffect, useMemo, useReducer, useRef, useState } from 'react';
import { placeAfter, startDuring } from '~/ui_kit/drag/reorder_move.ts';
import { useReorderLine } from '~/ui_kit/drag/use_reorder_line.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { scrollersAround } from '~/ui_kit/elements/scrollers_around.ts';
import { indexAt, LineLengths } from '~/ui_kit/long_list/line_lengths.ts';
import { useSight } from '~/ui_kit/long_list/use_sight.ts';
import { useHasMouse } from '~/ui_kit/wide/is_wide.ts';
import { isSelect } from '../../../cells/select_option/change_options.ts';
import { CellHeightContext } from '../../../cells/select_option/tags_in_lines.tsx';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { measures } from '../grid_measures.ts';
import type { CellKeys } from '../keyboard/use_grid_keys.ts';
import type { SelectedCell } from '../keyboard/use_selected_cell.ts';
import { GridRow } from './grid_row.tsx';
import css from './grid_rows.module.css';

interface GridRowsProps {
  readonly database: DatabaseController;
  readonly rows: readonly RowInfo[];
  readonly fields: readonly FieldInfo[];
  readonly isMovable: boolean;
  /** Stays on the page however far away it is scrolled: people may be writing in it. */
  readonly selected: SelectedCell | undefined;
  readonly keys: CellKeys;
}

const { rowHeight, columnWidth } = measures;
/** Some rows are drawn beyond what is in sight, that people seldom see them come. Each row knows it of its columns. */
const paces = { x: { spare: 0, step: columnWidth }, y: { spare: 6 * rowHeight, step: 2 * rowHeight } };

/** All rows. Only those in sight are drawn. */
export function GridRows({ database, rows, fields, isMovable, selected, keys }: GridRowsProps) {
  // Sets both cellStyle and hasHandle, which have to agree: the cells take 'desktopGrid' to mean
  // that there is a mouse.
  const hasMouse = useHasMouse();
  const line = useRef<HTMLTableSectionElement>(null);
  // One object for as long as the grid is mounted. Changing it draws nothing by itself.
  const [lengths] = useState(() => new LineLengths(rowHeight));
  const ids = useMemo(() => rows.map(({ rowId }) => rowId), [rows]);
  const move = useReorderLine(
    { kind: 'row', list: 'rows', isHorizontal: false, ids, lengths, fixed: 0 },
    line,
  );
  const grow = useGrowing(line, lengths, fields);
  // Read in every render, as heights change while ids stay the same. The entry behind the last row
  // is the height of the whole body.
  const starts = lengths.startsOf(ids);
  const sight = useSight(line, paces);

  const liftedRow = useMemo(() => indexOf(ids, move?.id), [ids, move?.id]);
  // Somebody else can delete it meanwhile.
  const liftedTo = move && liftedRow >= 0 ? move.to.index : liftedRow;
  // -1 while the selection is in the header or its row isn't in the view. Then no row gets the
  // selected column.
  const selectedRow = useMemo(() => indexOf(ids, selected?.rowId), [ids, selected?.rowId]);
  const selectedColumn = fields.findIndex(({ field }) => field.id === selected?.fieldId);

  const drawn = new Set([selectedRow, liftedRow].filter((index) => index >= 0));
  const end = Math.min(rows.length, indexAt(starts, sight.y.to) + 1);
  // Goes through places as they look during a drag, and turns each back into an index in rows,
  // hence the swapped arguments. With row 2 held over place 5, place 3 shows row 4.
  for (let place = indexAt(starts, sight.y.from); place < end; place++) {
    drawn.add(placeAfter(place, liftedTo, liftedRow));
  }
  // Always in the same order, as an element that changes places in the page loses focus and motion.
  const indexes = [...drawn].sort((a, b) => a - b);

  return (
    <CellHeightContext value={grow}>
      <tbody
        ref={line}
        className={classes(css.rows, move && css.moving)}
        style={{ blockSize: starts[rows.length] }}
      >
        {indexes.map((index) => {
          const row = rows[index]!;
          const isLifted = index === liftedRow;
          // Other rows get -1 as their selected column, so moving the selection within one row
          // changes no props of the rest.
          return (
            <GridRow
              key={row.rowId}
              database={database}
              row={row}
              fields={fields}
              place={placeAfter(index, liftedRow, liftedTo)}
              start={isLifted ? starts[index]! : startDuring(index, starts, liftedRow, liftedTo)}
              height={starts[index + 1]! - starts[index]!}
              isLifted={isLifted}
              isMovable={isMovable}
              cellStyle={hasMouse ? 'desktopGrid' : 'mobileGrid'}
              hasHandle={hasMouse}
              firstColumn={sight.x.from / columnWidth}
              endColumn={Math.ceil(sight.x.to / columnWidth)}
              selectedColumn={index === selectedRow ? selectedColumn : -1}
              keys={keys}
            />
          );
        })}
        {move && liftedRow >= 0 && (
          <tr
            aria-hidden
            data-room=""
            className={css.room}
            style={{
              insetBlockStart: startDuring(liftedRow, starts, liftedRow, liftedTo),
              blockSize: move.height,
            }}
          />
        )}
      </tbody>
    </CellHeightContext>
  );
}

/** Above and below what a cell holds, at least. */
const air = 8;

/**
 * Contents of 20 and 50 pixels ask for 58, and rowHeight wins if it is more. Without any contents
 * it is rowHeight.
 */
const heightFor = (ofRow: ReadonlyMap<string, number>): number =>
  Math.max(rowHeight, ...[...ofRow.values()].map((height) => height + air));

/** Lets rows grow with what their cells hold. What is in sight stays in its place when one above it does. */
function useGrowing(
  line: RefObject<HTMLElement | null>,
  lengths: LineLengths,
  fields: readonly FieldInfo[],
): (cell: Element, fieldId: string, height: number) => void {
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  // Heights by row, then by field. They outlast the drawn row, so one that was scrolled away keeps
  // its room.
  const heights = useRef(new Map<string, Map<string, number>>()).current;
  useLayoutEffect(() => {
    const growing = new Set(fields.filter(isSelect).map(({ field }) => field.id));
    // A field that is hidden now, or holds something else, needs no room any more.
    const changes = [...heights].map(([rowId, ofRow]) => {
      for (const fieldId of ofRow.keys()) if (!growing.has(fieldId)) ofRow.delete(fieldId);
      return lengths.set(rowId, heightFor(ofRow));
    });
    // The map above has already been through every row. Calling set within some would stop at the
    // first change.
    if (changes.some(Boolean)) drawAgain();
  }, [fields, heights, lengths]);
  const shift = useRef(0);
  // Runs after every render and before the browser paints, so the jump isn't seen. The sum is
  // cleared first, or the next render would scroll again.
  useLayoutEffect(() => {
    const { current: top } = shift;
    shift.current = 0;
    if (top) scrollersAround(line.current!)[0]?.scrollBy({ top });
  });
  return useCallback(
    (content, fieldId, height) => {
      const row = content.closest('tr')!;
      const rowId = row.dataset.id!;
      const ofRow = heights.get(rowId) ?? new Map<string, number>();
      // A cell not heard of yet counts as 0.
      if ((ofRow.get(fieldId) ?? 0) === height) return;
      heights.set(rowId, ofRow.set(fieldId, height));
      // Nothing changes while another cell is taller: beside one of 60, growing from 30 to 40
      // leaves the row at 68 or more.
      const by = lengths.set(rowId, heightFor(ofRow));
      if (!by) return;
      const scroller = scrollersAround(row)[0];
      const isAbove = scroller && row.getBoundingClientRect().bottom <= scroller.getBoundingClientRect().top;
      // Added up, as several rows can report before the next render: 22 and 30 make one scroll of
      // 52.
      if (isAbove) shift.current += by;
      drawAgain();
    },
    [heights, lengths],
  );
}

const indexOf = (ids: readonly string[], id: string | undefined) => (id === undefined ? -1 : ids.indexOf(id));
