/*
 * Fills a date cell step by step: a day, a range with times, a reminder, and last a closer look at
 * times and years. The steps build on each other, as the second day can end a range only once the
 * range is switched on.
 */
import { openNewGrid, pressCell } from './new_grid.ts';
import type { Visit } from './visit.ts';

/** A date from one day to another, with times and a reminder. */
export async function dates(visit: Visit): Promise<void> {
  const { page, words, hasRoom } = visit;
  const { grid, datePicker, calendar } = words;
  await openNewGrid(visit);
  await pressCell(visit, 1, 3);
  await visit.look('empty date');
  const sheet = page.getByRole('dialog').last();
  // The whole text has to match, so that day 1 isn't found in 15.
  const day = (number: number) =>
    sheet.locator('button:not([inert] *)', { hasText: new RegExp(`^${number}$`) });
  await visit.press(calendar.navigation.nextMonth);
  await visit.scrollTo(day(15));
  await visit.press(day(15));
  for (const setting of [grid.field.isRange, grid.field.includeTime]) {
    await visit.press(page.getByRole('switch', { name: setting }));
  }
  await visit.press(day(18));
  // Only the beginning is compared, as the name may go on after the label.
  const reminder = visit.button(new RegExp(`^${datePicker.reminderLabel}`));
  await visit.scrollTo(reminder);
  await visit.press(reminder);
  await visit.look('reminders');
  await visit.press(page.getByRole('radio', { name: datePicker.reminderOptions.oneDayBefore }).first());
  await visit.look('date');
  if (hasRoom) {
    const time = sheet.getByRole('textbox').nth(1);
    // There is no hour 25, so this shows the complaint; 9:30 then puts a valid time back.
    await time.fill('25');
    await time.press('Enter');
    await visit.look('wrong time');
    await time.fill('9:30');
    await time.press('Enter');
  } else {
    await visit.peek('time', sheet.locator('[aria-haspopup="dialog"]').first());
  }
  await visit.peek('years', sheet.locator('button:has(h3)'));
  await visit.close();
  await visit.look('cell with a date');
}
