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

type Stepping = (place: CellPlace, extent: Extent) => CellPlace;

/** Steps from cell to cell, those of the walking keys by their names. They end at the table's edges. */
export const steps = {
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
} satisfies Record<string, Stepping>;

/** Steps of somebody who fills the table. They can lead out of it. */
const fillingSteps = {
  next: ({ row, column }, { columns }) =>
    column < columns - 1 ? { row, column: column + 1 } : { row: row + 1, column: 0 },
  previous: ({ row, column }, { columns }) =>
    column > 0 ? { row, column: column - 1 } : { row: row - 1, column: columns - 1 },
  below: ({ row, column }) => ({ row: row + 1, column }),
} satisfies Record<string, Stepping>;

export type Step = keyof typeof steps | keyof typeof fillingSteps;

/** Where a step leads from a cell: to another one, or out of the table at its start or its end. */
export function stepFrom(place: CellPlace, step: Step, extent: Extent): CellPlace | 'start' | 'end' {
  if (step in fillingSteps) {
    const next = fillingSteps[step as keyof typeof fillingSteps](place, extent);
    if (next.row >= extent.rows) return 'end';
    return next.row < 0 ? 'start' : next;
  }
  const next = steps[step as keyof typeof steps](place, extent);
  return {
    row: Math.min(extent.rows - 1, Math.max(-1, next.row)),
    column: Math.min(extent.columns - 1, Math.max(0, next.column)),
  };
}

export const isStep = (command: string): command is Step => command in steps || command in fillingSteps;
