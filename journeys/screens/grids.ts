/*
 * Walks through what can be done with tables, first on a page of their own and then inside a text.
 * The first chapter makes a table, fills its first column, enters a refused number and its
 * correction, and then deletes the rows through their menus. The second puts a new table and a
 * linked one below each other in a new page. Each step starts from the screen that the step before
 * left open, so the order matters. `hasRoom` and `isWide` of the visit choose between keyboard and
 * mouse on one side and buttons and fingers on the other.
 */
import type { Locator } from 'playwright-core';
import { Finger } from '../finger.ts';
import { beginField, contentsFor, endField, fieldAt, openNewGrid, pressCell } from './new_grid.ts';
import type { Visit } from './visit.ts';

/** Tables without rows and with some, what can be done to a row, and tables in a text. */
export async function grids(visit: Visit): Promise<void> {
  const { page, words, hasRoom } = visit;
  const { grid, button } = words;
  const { rows, costs } = contentsFor(visit);
  await openNewGrid(visit);
  await visit.look('new grid');
  // `entries` counts from 0 but `pressCell` from 1, so the three names go into rows 1 to 3 of the
  // first column.
  for (const [index, name] of rows.entries()) {
    await pressCell(visit, index + 1, 1);
    if (!hasRoom) await visit.press(page.getByRole('heading').getByRole('textbox'));
    // Keys go to whatever has the focus, so typing before the field has it would lose the first
    // letters.
    await page.locator(':is(input, textarea):focus').waitFor();
    await page.keyboard.type(name);
    if (hasRoom) await page.keyboard.press('Enter');
    else await page.goBack();
  }

  await beginField(visit, grid.field.numberFieldName);
  await endField(visit, costs);
  // Column 4 is the number field that was just added, and `12x` is typed there because it can't be
  // read as a number.
  await pressCell(visit, 1, 4);
  await page.locator(':is(input, textarea):focus').waitFor();
  await page.keyboard.type('12x');
  await page.keyboard.press('Enter');
  // Any character will do, so the wait ends as soon as the status says something, in whichever
  // language.
  await page.getByRole('status').getByText(/./).first().waitFor();
  await visit.look('refused number');
  // `fill` replaces the refused `12x`. Typing would add to it.
  await page.locator(':is(input, textarea):focus').fill('12');
  await page.keyboard.press('Enter');

  const rowCalled = (name = '') => page.getByRole('gridcell', { name });
  const openMenu = async (row: Locator) => {
    // Names stand in the first column, which may be out of sight and so not drawn after the press
    // in column 4.
    await fieldAt(visit, 1).scrollIntoViewIfNeeded();
    if (visit.isWide) await row.click({ button: 'right' });
    else await (await Finger.on(page)).hold(row);
    await page.getByRole('dialog').waitFor();
  };
  await openMenu(rowCalled(rows[0]));
  await visit.look('actions of a row');
  await visit.peek('place of a row', button.move);
  await openMenu(rowCalled(rows[0]));
  await visit.peek('end of a row', grid.row.delete);
  await visit.look('grid');
  for (const name of rows) {
    await openMenu(rowCalled(name));
    await visit.press(grid.row.delete);
    // The menu's entry and the button that confirms share a label. `last` takes the one that comes
    // later in the document.
    await visit.press(visit.button(grid.row.delete).last());
    // The next menu opens only once this row is gone, not while the table is still changing.
    await rowCalled(name).waitFor({ state: 'detached' });
  }
  await visit.look('grid without rows');
}

/** A new table and a linked one in a text, and the lists from which they are chosen. */
export async function gridsInTexts(visit: Visit): Promise<void> {
  const { page, words, hasRoom } = visit;
  const { document, button, tooltip } = words;
  // With room, typing `/grid` brings up a list of options in the text. Without it, a button leads
  // to the same choice.
  const add = async (label: string) => {
    if (hasRoom) await page.keyboard.type('/grid');
    else await visit.press(button.add);
    const choice = hasRoom ? page.getByRole('option', { name: label }) : visit.button(label);
    await choice.scrollIntoViewIfNeeded();
    await visit.look(`add: ${label}`);
    await visit.press(choice);
  };
  await visit.start();
  await visit.newPage(visit.write('Kitchen', 'المطبخ'));
  await add(document.slashMenu.grid.createANewGrid);
  const tables = page.getByRole('region');
  await tables.getByRole('grid').waitFor();
  await visit.look('grid in a text');

  await add(document.plugins.referencedGrid);
  await visit.look('tables to link');
  await visit.press(page.getByRole('dialog').getByRole('button').last());
  // `nth` counts from 0, so this is the second table, below the new one.
  const linked = tables.nth(1);
  await linked.getByRole('grid').waitFor();
  // The label has a place for a table's name. Putting `.*` there matches it whatever the table is
  // called.
  await visit.press(visit.button(new RegExp(tooltip.referencePage.replace('{{name}}', '.*')), linked));
  await visit.look('where a table comes from');
  await visit.peek('actions of a table in a text', visit.button(tooltip.openMenu, linked));
}
