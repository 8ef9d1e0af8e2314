/*
 * Prints a table in a browser by sending the print events by hand, and checks the lines that are
 * on the page between them. It covers a print before the rows are read, one with all rows, and one
 * after a cell has changed.
 */
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { send } from '~/bridge/dispatch.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { DatabaseInMemory } from '../testing/database_in_memory.ts';
import { setFieldVisibility } from '../views/fields/field_actions.ts';
import { PaperTable } from './paper_table.tsx';

let hide = () => {};
afterEach(() => hide());

/** What stands on paper, the table's rows and what is below them. The browser takes its picture in the very moment. */
function printed(): string[] {
  // The lines are read right after this event, so the table has to be drawn before dispatchEvent
  // returns.
  window.dispatchEvent(new Event('beforeprint'));
  const lines = Array.from(document.querySelectorAll('tr, table + p'), ({ childNodes }) =>
    Array.from(childNodes, ({ textContent }) => textContent).join('|'),
  );
  window.dispatchEvent(new Event('afterprint'));
  return lines;
}

const missing = 'Some rows are missing: there was no time to read them all.';

test('paper has all rows, as they are now, in the columns that the view shows', async () => {
  const { grid } = await DatabaseInMemory.start();
  const { viewId } = grid;
  const [name, status] = grid.state.fields.map(({ field }) => field.id);
  const [first] = grid.state.rows;
  for (let row = 1; row <= 60; row++) {
    await send('CreateRow', { viewId, data: { cellDataByFieldId: { [name!]: `Row ${row}` } } });
  }
  // With this field hidden, just Name and Date remain as columns.
  await setFieldVisibility({ viewId, fieldId: status! }, false);
  hide = showInTest(<PaperTable viewId={viewId} name="Things" />);
  // At first no rows have been read, so the header is followed by the notice.
  await expect.poll(printed).toEqual(['Name|Date', missing]);
  await expect.element(page.getByRole('table')).not.toBeInTheDocument();
  // One header, three rows from the start and sixty new ones make 64; the notice would be one
  // more.
  await expect.poll(printed).toHaveLength(64);
  await send('UpdateCell', { viewId, rowId: first!.rowId, fieldId: name!, cellChangeset: 'Tea' });
  await expect.poll(() => printed().slice(0, 5)).toEqual(['Name|Date', 'Tea|', '|', '|', 'Row 1|']);
  expect(printed()).not.toContain(missing);
});
