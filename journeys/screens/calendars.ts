/*
 * Walks through a calendar made from the packing list, first empty and then with three events on
 * one day. The clock is fixed before the app starts, so "today" is October 14, 2026 whenever the
 * walk runs. Events are added on the day's screen one after the other, then the walk goes back to
 * the month and on to the settings.
 */
import { settled } from '../settled.ts';
import { chooseView, openPackingList } from './boards.ts';
import type { Visit } from './visit.ts';

/** A table as a calendar: its month and days, what waits for a date, and what is set of it. */
export async function calendars(visit: Visit): Promise<void> {
  const { page, words, say } = visit;
  const { button, calendar, grid } = words;
  // Only the date stands still; timers go on running, so the waits below still end.
  await page.clock.setFixedTime('2026-10-14T12:00:00');
  await visit.start();
  await openPackingList(visit);
  await visit.press(visit.button(say('Packing list')).last());
  await visit.press(grid.settings.createView);
  await chooseView(visit, calendar.menuName);
  const today = page.locator('[aria-current="date"]:not([inert] *)');
  await today.waitFor();
  await visit.look('empty month');

  await visit.press(today);
  await page.getByText(calendar.mobileEventScreen.emptyTitle).waitFor();
  await visit.look('empty day');
  const names = [
    visit.write('Order lamps', 'طلب المصابيح'),
    visit.write('Call the electrician about the hall', 'الاتصال بالكهربائي بخصوص الممر'),
    visit.write('Tea with Noor', 'شاي مع نور'),
  ];
  for (const name of names) {
    // Otherwise this press would count as an accidental second tap.
    await settled(page);
    await visit.press(calendar.addEvent);
    // Keys go to whatever has the focus, so typing waits until the new event's text box has it.
    await page.getByRole('textbox').and(page.locator(':focus')).waitFor();
    await page.keyboard.type(name);
    await settled(page);
    if (name === names[0]) await visit.look('new event');
    if (visit.hasRoom) await visit.close();
    else {
      // In a low window the bar with "Close" is hidden while somebody writes.
      await page.keyboard.press('Enter');
      await visit.press(visit.button(button.close).last());
    }
    await page.getByRole('main').last().getByText(name, { exact: true }).waitFor();
  }
  await visit.look('day');
  await visit.goBack();
  await visit.look('month');

  // The month's name opens the years in one of two forms: a button inside the heading, or an
  // element with a popup around it.
  await visit.peek(
    'year',
    page
      .getByRole('heading', { level: 2 })
      .getByRole('button')
      .or(page.getByRole('main').last().locator('[aria-haspopup]:has(h2)')),
  );
  // The count is part of the name: five rows of the list have no date. The events made above
  // belong to a day and don't add to it.
  await visit.peek('events without a date', `${calendar.settings.noDateTitle} (5)`);
  await visit.press(visit.button(calendar.menuName).last());
  await visit.press(visit.button(button.more).last());
  await visit.press(grid.settings.editView);
  await visit.look('settings of a calendar as a view');
  await visit.press(grid.settings.calendarSettings);
  await visit.look('settings of a calendar');
  await visit.peek('property for the days', calendar.settings.layoutDateField);
}
