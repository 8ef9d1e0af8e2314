/** A cell by its numbers. The header is the row before the first. */
export interface CellPlace {
  readonly row: number;
  readonly column: number;
}

interface Extent {
  readonly rows: number;
  readonly columns: number;
  /** Rows on the screen. */
  readonly page: number;
}

type Step = (place: CellPlace, extent: Extent) => CellPlace;

const steps: Record<string, Step> = {
  ArrowUp: ({ row, column }) => ({ row: row - 1, column }),
  ArrowDown: ({ row, column }) => ({ row: row + 1, column }),
  ArrowLeft: ({ row, column }) => ({ row, column: column - 1 }),
  ArrowRight: ({ row, column }) => ({ row, column: column + 1 }),
  PageUp: ({ row, column }, { page }) => ({ row: Math.max(0, row - page), column }),
  PageDown: ({ row, column }, { page }) => ({ row: row + page, column }),
  Home: ({ row }) => ({ row, column: 0 }),
  End: ({ row }, { columns }) => ({ row, column: columns - 1 }),
  'Control+Home': () => ({ row: 0, column: 0 }),
  'Control+End': ({ row }, { rows, columns }) => ({ row: Math.max(row, rows - 1), column: columns - 1 }),
};

/** Where a key leads from a cell. Undefined for keys that lead nowhere, which are free for others. */
export function stepFrom(place: CellPlace, key: string, extent: Extent): CellPlace | undefined {
  const next = steps[key]?.(place, extent);
  return (
    next && {
      row: Math.min(extent.rows - 1, Math.max(-1, next.row)),
      column: Math.min(extent.columns - 1, Math.max(0, next.column)),
    }
  );
}
