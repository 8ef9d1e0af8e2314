/*
 * Opens one row of a packing list as a page, adds properties of five types and fills them one by
 * one. It then goes on to the next rows and finally shows the same table as cards. Properties are
 * found by the name of their type, which they keep because nobody renames them. The clock is
 * stopped before anything else, so dates and reminders look the same on each run.
 */
import { chooseView, openPackingList } from './boards.ts';
import type { Visit } from './visit.ts';

/** A row's page with properties of many types, and all that opens to fill them. */
export async function rows(visit: Visit): Promise<void> {
  const { page, words, say, hasRoom } = visit;
  const { button, grid, datePicker } = words;
  const { field } = grid;
  // Has to come before the app starts, or it would already have read the real time. Timers go on
  // running.
  await page.clock.setFixedTime('2026-10-14T12:00:00');
  await visit.start();
  await openPackingList(visit);
  await visit.press(visit.button(grid.settings.properties).last());
  // Hides this property, and so the row's page has exactly one hidden property to offer below.
  await visit.press(page.getByRole('switch', { name: say('Packed') }));
  await visit.close();
  const first = page.getByRole('gridcell', { name: say('Tickets') });
  // With room, the button that opens a row shows when the mouse is over it. Without room, pressing
  // the cell is enough.
  if (hasRoom) await first.hover();
  await visit.press(hasRoom ? visit.button(grid.row.open) : first);
  const title = page.getByRole('heading', { level: 1 }).last();
  await page.getByRole('article').waitFor();
  await visit.look('row');
  // The label has a place for a number, which is 1 because one property was hidden above.
  await visit.press(grid.rowPage.showHiddenFields_one.replace('{{count}}', '1'));
  await visit.look('hidden property');
  await visit.peek('actions of a row', visit.button(button.more).last());

  // `as const` keeps the types literal, so that `number` gives the known key `numberFieldName` and
  // a misspelt one doesn't compile.
  for (const type of ['number', 'multiSelect', 'date', 'checklist', 'url'] as const) {
    await makeProperty(visit, field[`${type}FieldName`]);
  }
  await visit.look('empty properties');

  // Some labels contain soft hyphens for breaking long words. They are taken out here, since the
  // exact comparison would fail on them.
  const cell = (type: string) => page.getByRole('group', { name: type.replace(/\u00ad/g, ''), exact: true });
  // Waits for a text field with the focus before typing, as keys pressed earlier would go
  // elsewhere.
  const write = async (text: string) => {
    await page.getByRole('textbox').and(page.locator(':focus')).waitFor();
    await page.keyboard.type(text);
  };
  await visit.press(cell(field.numberFieldName).getByRole('textbox'));
  await write('1234.5');
  await visit.look('number');
  await page.keyboard.press('Enter');

  await visit.press(cell(say('Goes into')).getByRole('button').last());
  await visit.look('options, one of which is chosen');
  await visit.peek('option', `${button.edit}: ${say('Suitcase')}`);
  await visit.close();
  await visit.press(cell(field.multiSelectFieldName).getByRole('button').last());
  // Without room, the list opens with no field in focus, and `write` would wait in vain.
  if (!hasRoom) await visit.press(page.getByRole('textbox').last());
  for (const name of [
    visit.write('For the evening', 'للمساء'),
    visit.write('Borrowed from Noor', 'مستعار من نور'),
  ]) {
    // Enter makes an option of the text and leaves the field ready for the next name.
    await write(name);
    await page.keyboard.press('Enter');
  }
  // Looked at before Enter, while the option is still only offered.
  await write(visit.write('Fragile', 'قابل للكسر'));
  await visit.look('new option');
  await page.keyboard.press('Enter');
  await visit.close();

  await visit.press(cell(field.dateFieldName).getByRole('button').last());
  await visit.look('no date');
  // Today is 14 October 2026 by the stopped clock. A month that is inert may show the same day, so
  // that one is left out.
  await visit.press(page.locator('[aria-current="date"]:not([inert] *)').last());
  await visit.press(page.getByRole('switch', { name: field.isRange }));
  await visit.press(page.getByRole('switch', { name: field.includeTime }));
  await visit.look('date');
  await visit.press(page.getByRole('button', { name: datePicker.reminderLabel }).last());
  await visit.look('reminders');
  await visit.press(page.getByRole('radio', { name: datePicker.reminderOptions.oneHourBefore }));
  if (!hasRoom) await visit.peek('time', page.locator('[role="dialog"] [aria-haspopup="dialog"]').first());
  await visit.look('date with a reminder');
  await visit.close();

  // Without room, the tasks have to be opened first. With room, they are added in the row's page
  // itself, so nothing is closed afterwards either.
  if (!hasRoom) await visit.press(cell(field.checklistFieldName).getByRole('button').last());
  await visit.press(visit.button(grid.checklist.addNew));
  for (const task of [
    visit.write('Print them', 'طباعتها'),
    visit.write('Show them to Noor', 'عرضها على نور'),
  ]) {
    await write(task);
    await page.keyboard.press('Enter');
  }
  // The text must be the same as in the list above, since the box is found by its task.
  await visit.press(page.getByRole('checkbox', { name: visit.write('Print them', 'طباعتها') }));
  await visit.look('tasks');
  if (!hasRoom) await visit.close();

  const link = cell(field.urlFieldName);
  // With room, the link is written in place. Without it, a button opens a field for it.
  await visit.press(link.getByRole(hasRoom ? 'textbox' : 'button').last());
  await write('https://example.com/tickets/2026');
  await visit.look('link');
  await page.keyboard.press('Enter');
  await visit.look('filled properties');
  await title.scrollIntoViewIfNeeded();
  await visit.look('filled row');
  if (hasRoom) {
    await visit.peek('property', visit.button(field.numberFieldName));
    // The offer of an icon appears with the mouse over the title, so it is peeked at only with
    // room.
    await title.hover();
    await visit.peek('icon of a row', words.document.plugins.cover.addIcon);
  }
  // From row to row, as people fill a table.
  await visit.press(grid.rowPage.next);
  // The page now shows another row, and the same property is opened again to see its own choice.
  await visit.press(cell(say('Goes into')).getByRole('button').last());
  await visit.look('options of the next row');
  await visit.close();
  await visit.press(grid.rowPage.next);
  await visit.look('row after the next');

  await visit.press(visit.button(button.close).last());
  await visit.press(visit.button(say('Packing list')).last());
  await visit.press(grid.settings.createView);
  await chooseView(visit, words.board.menuName);
  // The cards are grouped by where things go, so the group of the suitcase tells that they are
  // drawn.
  await page.getByRole('region', { name: say('Suitcase'), exact: true }).waitFor();
  await visit.look('cards');
}

/** Adds a property of that type to all rows. */
async function makeProperty(visit: Visit, type: string): Promise<void> {
  const { page, words, hasRoom } = visit;
  const { button, grid } = words;
  // The row's page lies over the table, which has such a button too, so the last one is meant.
  await visit.press(visit.button(grid.field.newProperty).last());
  if (hasRoom) {
    // With room, a new property begins as text, and its present type is the button that leads to
    // the others.
    await visit.press(visit.button(grid.field.textFieldName, page.getByRole('dialog')));
    await visit.press(page.getByRole('radio', { name: type, exact: true }));
    await visit.close();
  } else {
    // Without room, the types are offered at once, and the property is added only when saved.
    await visit.press(visit.button(type));
    await visit.press(button.save);
  }
}
