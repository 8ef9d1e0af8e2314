/*
 * Drives the grid page in a real browser with mouse and keys, against a database in memory, and
 * compares the texts of all cells with what was typed. Each test starts from `showTable`, which
 * leaves the function that removes the page in `hide` for `afterEach`. Two of the tests then
 * replace the core's `asyncEvent`, to delay the requests or to hold them back, so that typing runs
 * ahead of the answers. The expectations poll, because cells fill only after those answers.
 */
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { seeded } from '~/base/testing/chance.ts';
import { send } from '~/bridge/dispatch.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import type { View } from '~/workspace/views/view_cache.ts';
import { FieldType } from '~proto/field_pb.ts';
import { answerOf, DatabaseInMemory } from '../../../testing/database_in_memory.ts';
import { GridPage } from '../grid_page.tsx';

/** What is typed in each column, and what stands there then: what the column can't read stays as it was typed. */
const columns: readonly (readonly (readonly [typed: string, shown: string])[])[] = [
  [
    ['tea', 'tea'],
    ['two cups', 'two cups'],
    ['x', 'x'],
  ],
  [
    ['Done', 'Done'],
    ['blue', 'blue'],
  ],
  [
    ['5/4/2031', 'May 4, 2031'],
    ['maybe', 'maybe'],
  ],
  [
    ['5', '5'],
    ['12:30', '12:30'],
    ['40-50', '40-50'],
  ],
  [
    ['yes', 'Yes'],
    ['no', 'No'],
    ['perhaps', 'perhaps'],
  ],
];
/**
 * An empty checkbox reads “No”, so an untouched row isn't five empty texts.
 */
const emptyRow = ['', '', '', '', 'No'];

let hide = () => {};
afterEach(() => hide());

/** From now on the core answers late, in the order of the requests. */
function makeBusy({ core }: DatabaseInMemory, delay: () => number): void {
  const { asyncEvent } = core;
  let last = 0;
  core.asyncEvent = (...request) => {
    // No request is due before the one that came ahead of it. If one at 0 ms gets a delay of 400
    // and the next at 10 ms a delay of 50, the second is due at 400 too, not at 60.
    last = Math.max(last, performance.now() + delay());
    setTimeout(() => asyncEvent(...request), last - performance.now());
  };
}

/** What the cells show, row by row, without what only a screen reader says of refused words. */
const shown = () =>
  [...document.querySelectorAll('tbody > tr')].map((row) =>
    [...row.querySelectorAll('td[aria-colindex] > :first-child')].map(
      (cell) => (cell.querySelector('[aria-invalid]')?.firstChild ?? cell).textContent,
    ),
  );

/** An empty table with three rows, and all its columns in sight. */
async function showTable(): Promise<DatabaseInMemory> {
  await page.viewport(1280, 800);
  const database = await DatabaseInMemory.start();
  const { viewId } = database.grid;
  for (const fieldType of [FieldType.Number, FieldType.Checkbox])
    answerOf(await send('CreateField', { viewId, fieldType }));
  await expect.poll(() => database.grid.state.fields).toHaveLength(5);
  const grid = () => <GridPage view={{ id: viewId, name: 'Table' } as View} />;
  hide = showInTest({ routes: { '/': { page: grid, isWide: true } }, missing: grid });
  // The count of rows is checked as well, since `every` is also true of a table without rows.
  await expect.poll(() => shown().length === 3 && shown().every((row) => row.length === 5)).toBe(true);
  return database;
}

test.each([1, 2, 3])(
  'a table is filled by keys at any pace, however busy the core is (%i)',
  async (course) => {
    const chance = seeded(course);
    const below = (limit: number) => Math.floor(chance() * limit);
    const database = await showTable();
    // Only now, so that setting up the table isn't slowed down.
    makeBusy(database, () => below(500));
    await userEvent.click(document.querySelector('td[aria-colindex="1"]')!);

    // Copies, because the steps below write into the rows that they expect.
    const rows = [emptyRow, emptyRow, emptyRow].map((row) => [...row]);
    const keys: string[] = [];
    let [row, column] = [0, 0];
    /** The column in which the first Tab was pressed. */
    let begun: number | undefined;
    for (let step = 0; step < 16; step++) {
      // Leaving the last row leads to a new one. It is expected only once a step types there, not
      // when the last step merely leads to it.
      if (row === rows.length) {
        rows.push([...emptyRow]);
        begun = undefined;
      }
      const texts = columns[column]!;
      const [typed, text] = texts[below(texts.length)]!;
      const before = rows[row]![column]!;
      // F2 has no effect while a row or an editor is still opening.
      const goesOn = column === 0 && chance() < 0.4 && document.activeElement?.closest('td') !== null;
      // F2 keeps the text and writes behind it, so “tea” becomes “tea!”. Plain typing replaces
      // what was there.
      rows[row]![column] = goesOn ? `${before}!` : text;
      const leads = chance() < 0.7 ? 'Tab' : 'Enter';
      keys.push(`${goesOn ? '{F2}!' : typed}{${leads}}`);
      await userEvent.keyboard(keys.at(-1)!);
      if (leads === 'Enter') {
        row++;
        // Tab from column 1 to 2 and then Enter leads to column 1 of the next row. Without a Tab
        // before it, Enter stays in its column.
        column = begun ?? column;
        begun = undefined;
      } else if (column < columns.length - 1) {
        begun ??= column;
        column++;
      } else {
        row++;
        column = 0;
        begun = 0;
      }
      await new Promise((resolve) => setTimeout(resolve, [0, 0, 30, 300][below(4)]));
    }
    // The delays draw from the same chance as the keys, so the number of a course alone may not
    // repeat it. The message tells which keys were pressed.
    await expect.poll(shown, { message: keys.join(' ') }).toEqual(rows);
  },
);

test('what was typed for a new row is in its cells, whatever is clicked before the row is there', async () => {
  const { core } = await showTable();
  const { asyncEvent } = core;
  const waiting: Parameters<typeof asyncEvent>[] = [];
  core.asyncEvent = (...request) => void waiting.push(request);
  await userEvent.click(page.getByRole('button', { name: 'New row' }));
  // The Tabs behind “maybe” pass the number and the checkbox, so “milk” begins a second new row.
  // “40-50” is still being written when the click comes.
  await userEvent.keyboard('tea{Tab}Done{Tab}maybe{Tab}{Tab}{Tab}milk{Tab}{Tab}5/4/2031{Tab}40-50');
  await userEvent.click(document.querySelector('[aria-rowindex="2"] > [aria-colindex="1"]')!);
  await userEvent.keyboard('x');
  // Put back before the held requests are sent, so that those which their answers bring about
  // reach the core directly.
  core.asyncEvent = asyncEvent;
  for (const request of waiting) asyncEvent(...request);
  await expect
    .poll(shown)
    .toEqual([
      ['x', '', '', '', 'No'],
      emptyRow,
      emptyRow,
      ['tea', 'Done', 'maybe', '', 'No'],
      ['milk', '', 'May 4, 2031', '40-50', 'No'],
    ]);
});

test('a click on a box or on “New row” counts also while an editor is open, and words go where it leads', async () => {
  await showTable();
  const cell = (column: number) => document.querySelector(`tbody [aria-colindex="${column}"]`)!;
  const newRow = page.getByRole('button', { name: 'New row' }).element();
  /** Where a mouse hits it: the open editor lies over the whole page. */
  const click = (element: Element) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    return userEvent.click(document.body, { position: { x: x + width / 2, y: y + height / 2 } });
  };
  const write = async (column: number, words: string) => {
    await click(cell(column));
    // Waits for the editor, so that the next click does meet an open one.
    await expect.element(page.getByRole('dialog')).toBeVisible();
    await userEvent.keyboard(words);
  };
  await write(3, '5/4/2031');
  await click(cell(5).querySelector('[data-box]')!);
  await expect.poll(() => shown()[0]).toEqual(['', '', 'May 4, 2031', '', 'Yes']);
  await write(2, 'Done');
  // “Done” has had no Enter or Tab: this click alone has to store it and also add the row that
  // gets “tea”.
  await click(newRow);
  await userEvent.keyboard('tea{Enter}');
  await expect
    .poll(shown)
    .toEqual([['', 'Done', 'May 4, 2031', '', 'Yes'], emptyRow, emptyRow, ['tea', '', '', '', 'No']]);
});
