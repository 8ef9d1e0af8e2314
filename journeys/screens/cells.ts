/*
 * Fills one row of a new table with a value of nearly every type and looks at the cells and at
 * what they are edited with. Cells are found by row and column number, so the order in which the
 * fields are added decides all the numbers further down. Where there is little room, some steps
 * take another way: a checklist needs a press before its first task, and a link is reached by a
 * right click or a long press instead of hovering.
 */
import { Finger } from '../finger.ts';
import { beginField, contentsFor, endField, fieldAt, openNewGrid, pressCell } from './new_grid.ts';
import type { Visit } from './visit.ts';

/** What cells of every type hold, and what they are filled in with. */
export async function cells(visit: Visit): Promise<void> {
  const { page, words, hasRoom } = visit;
  const { field, checklist } = words.grid;
  const contents = contentsFor(visit);
  await openNewGrid(visit);
  // The new fields stand behind the three that the table begins with: remarks is column 4, costs
  // 5, shop 6, rooms 7, the checkbox 8, the checklist 9 and the time of creation 10.
  for (const [type, name] of [
    [field.textFieldName, contents.remarks],
    [field.numberFieldName, contents.costs],
    [field.urlFieldName, contents.shop],
    [field.multiSelectFieldName, contents.rooms],
    [field.checkboxFieldName, field.checkboxFieldName],
    [field.checklistFieldName, field.checklistFieldName],
    [field.createdAtFieldName, field.createdAtFieldName],
  ] as const) {
    await beginField(visit, type);
    await endField(visit, name);
  }

  const texts = [contents.remark, '1249.5', 'example.com/lamps/pendant'];
  for (const [index, text] of texts.entries()) {
    // The texts are in the order of their columns: the third one, with index 2, goes to 4 + 2 = 6,
    // the column for links.
    await pressCell(visit, 1, 4 + index);
    await page.locator(':is(input, textarea):focus').waitFor();
    await page.keyboard.type(text);
    if (index === 0) await visit.look('text');
    await page.keyboard.press('Enter');
  }

  await pressCell(visit, 1, 8);

  await pressCell(visit, 1, 7);
  const search = page.getByRole('dialog').getByRole('textbox');
  for (const option of contents.options) {
    await search.fill(option);
    if (option === contents.options[1]) await visit.look('new option');
    await search.press('Enter');
    // The option has to exist and be chosen before the search is filled again, or the next text
    // could replace it too early.
    await page.getByRole('checkbox', { name: option, checked: true }).waitFor();
  }
  await visit.look('options');
  await visit.press(`${words.button.edit}: ${contents.options[2]}`);
  await visit.look('option');
  await visit.peek('end of an option', visit.button(words.button.delete).last());
  await visit.close();
  // The first close leaves the option, the second the list that it was opened from.
  await visit.close();

  await pressCell(visit, 1, 2);
  await page.getByRole('dialog').getByRole('textbox').fill(contents.options[0]!);
  await page.keyboard.press('Enter');
  // A field for a single option closes its list with the choice.
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await pressCell(visit, 1, 2);
  await visit.look('single option');
  await visit.close();

  await pressCell(visit, 1, 9);
  await visit.look('empty checklist');
  if (!hasRoom) await visit.press(checklist.addNew);
  for (const task of contents.tasks) {
    // After Enter the focus has to be in an entry again before the next task is typed, or its
    // first letters would be lost.
    await page.locator(':is(input, textarea):focus').waitFor();
    await page.keyboard.type(task);
    await page.keyboard.press('Enter');
    await page.getByRole('checkbox', { name: task }).waitFor();
  }
  await visit.press(page.getByRole('checkbox', { name: contents.tasks[0] }));
  await visit.look('checklist');
  if (!hasRoom) await visit.peek('task', `${words.button.more}: ${contents.tasks[1]}`);
  await visit.close();

  const link = page.getByRole('gridcell', { name: 'example.com' });
  await fieldAt(visit, 6).scrollIntoViewIfNeeded();
  if (hasRoom) {
    await link.hover();
    await visit.look('link under the mouse');
  } else {
    if (visit.isWide) await link.click({ button: 'right' });
    else await (await Finger.on(page)).hold(link);
    await visit.look('actions of a link');
    await visit.peek('link', words.board.mobile.editURL);
  }

  await fieldAt(visit, 1).scrollIntoViewIfNeeded();
  await visit.look('filled cells');
  // The table is wider than the window, so it is looked at in parts, up to its last column, 10.
  for (const column of [6, 8, 10]) {
    await fieldAt(visit, column).scrollIntoViewIfNeeded();
    await visit.look(`filled cells up to column ${column}`);
  }
}
