import type { wordsOf } from './words.ts';

/** Uses a browser with a mouse. Things have the names that a screen reader reads. */
interface Hand {
  readonly click: (name: string) => Promise<unknown>;
  readonly type: (text: string) => Promise<unknown>;
  readonly press: (key: 'Tab' | 'Enter' | 'Escape') => Promise<unknown>;
}

type Words = ReturnType<typeof wordsOf>;

/** Adds columns for a number and a tick to those of a new table: for a name, a choice and a date. */
export async function addColumns({ click, press }: Hand, { app }: Words): Promise<void> {
  const { field } = app.grid;
  for (const fieldType of [field.numberFieldName, field.checkboxFieldName]) {
    await click(field.newProperty);
    await click(field.textFieldName);
    await click(fieldType);
    await press('Escape');
  }
}

/** Fills new rows by keys alone, as in a spreadsheet. */
export async function fillRows(
  { click, type, press }: Hand,
  { app }: Words,
  rows: readonly (readonly string[])[],
): Promise<void> {
  await click(app.grid.row.newRow);
  for (const cells of rows) {
    for (const [column, text] of cells.entries()) {
      if (column > 0) await press('Tab');
      await type(text);
    }
    // The next row begins.
    await press('Enter');
  }
}

/** Runs in the page. What the named rows show: of a date, whether it is one, and of a tick, whether it is set. */
export const namedRows = (): (string | boolean)[][] =>
  Array.from(document.querySelectorAll('tbody > tr'), (row) =>
    Array.from(row.querySelectorAll('td[aria-colindex] > :first-child'), (cell) => {
      const box = cell.querySelector<HTMLInputElement>('input[type=checkbox]');
      return box?.checked ?? (cell.querySelector('[data-date]') !== null || cell.textContent);
    }),
  ).filter(([name]) => name);
