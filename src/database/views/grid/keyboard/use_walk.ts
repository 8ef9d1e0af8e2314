import { useRef } from 'react';
import { measures } from '../grid_measures.ts';
import { type CellPlace, type Step, stepFrom } from './cell_steps.ts';
import { placeOf, type SelectedCell, type Shown } from './use_selected_cell.ts';

interface WalkedGrid extends Shown {
  readonly onEnd: (below: string | undefined) => void;
}

interface Ways {
  readonly select: (cell: SelectedCell) => void;
  readonly cellAt: (place: CellPlace) => SelectedCell;
  readonly leave: () => void;
}

/**
 * Goes from cell to cell. After Tabs, Enter leads below the cell where they began, as in every spreadsheet. An arrow or a
 * click in between ends that.
 */
export function useWalk({ rows, fields, onEnd }: WalkedGrid, { select, cellAt, leave }: Ways) {
  /** The field in which the first Tab was pressed. */
  const begun = useRef<string>(undefined);

  const go = (from: Element, step: Step) => {
    const place = placeOf(from);
    const { fieldId } = cellAt(place);
    const first = fields.findIndex(({ field }) => field.id === begun.current);
    const start = step === 'below' && first >= 0 ? { ...place, column: first } : place;
    const page = Math.floor(document.documentElement.clientHeight / measures.rowHeight) - 3;
    const next = stepFrom(start, step, { rows: rows.length, columns: fields.length, page });
    if (step === 'next') {
      // Behind the last cell of a row the next row is begun.
      const isInRow = typeof next === 'object' && next.row === place.row;
      begun.current = isInRow ? (begun.current ?? fieldId) : fields[0]?.field.id;
    } else if (step !== 'previous' || begun.current === fieldId) {
      begun.current = undefined;
    }
    if (next === 'start') leave();
    else if (next === 'end') onEnd(step === 'below' ? cellAt(start).fieldId : undefined);
    else select(cellAt(next));
  };
  return {
    go,
    /** Whether Enter leads to the next row even from a cell in which nothing was typed. */
    isFillingRow: (place: Element) =>
      begun.current !== undefined && begun.current !== cellAt(placeOf(place)).fieldId,
    /** The field to which Enter leads from this one. */
    startOf: (fieldId: string) => begun.current ?? fieldId,
    endRow: () => {
      begun.current = undefined;
    },
  };
}
