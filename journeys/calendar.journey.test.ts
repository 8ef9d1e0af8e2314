/*
 * Plans events in a calendar by touch and follows them from day to day. Time zone and clock are
 * set before the app is opened, so the month it begins with and the labels of its days are known
 * and can be written out in the test. The events made at the start are moved or stripped of their
 * date later on, so the steps depend on their order.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { Finger } from './finger.ts';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';
import { giveSoftKeyboard } from './soft_keyboard.ts';

let phone: Phone;
let page: Page;
let finger: Finger;
beforeEach(async () => {
  // The fixed time below has this zone's summer offset, +02:00, so it is noon there on October 14.
  phone = await phoneAtHome({ timezoneId: 'Europe/Berlin' });
  page = phone.page;
  finger = await Finger.on(page);
  await giveSoftKeyboard(page);
  // A Wednesday, two weeks before the clocks change.
  await page.clock.setFixedTime('2026-10-14T12:00:00+02:00');
  await page.goto(inject('address'));
  await button('Add a page inside', page.getByRole('treeitem')).tap();
  await button('Calendar').tap();
  await day('October 14').waitFor();
});
afterEach(() => phone.throwAway());

const button = (name: string, within: Page | ReturnType<Page['getByRole']> = page) =>
  within.getByRole('button', { name, exact: true });
/**
 * Builds a pattern from the day's label: `day('October 16', '1 event')` looks for ', October 16,
 * 2026, 1 event'. Without `says` the day is found whatever its label goes on to tell.
 */
const day = (name: string, says = '') =>
  page.getByRole('button', { name: new RegExp(`, ${name}, 2026${says && `, ${says}`}`) });

async function nameEvent(name: string): Promise<void> {
  await page.getByRole('textbox', { name: 'Name' }).waitFor();
  await page.keyboard.type(name);
  await button('Close').tap();
}

test('events are put on days, go to others, lose their date, and are in the table, too', async () => {
  // Holding a day starts an event on it at once, while tapping it opens the day with its list.
  await finger.hold(day('October 16'));
  await nameEvent('Order lamps');
  // The count in the label shows that the first event has reached the day.
  await day('October 16', '1 event').tap();
  await button('Add an event').tap();
  await nameEvent('Call the electrician');
  await settled(page);
  await page.reload();
  await page.getByRole('main').getByText('Order lamps').waitFor();

  // A day that lists it sees it go.
  await page.getByRole('main').getByText('Order lamps').tap();
  await button('Oct 16, 2026').tap();
  await day('October 30').tap();
  // The sheet with the dates lies over the event, and both may have a Close button; the last one
  // belongs to the sheet.
  await button('Close').last().tap();
  await button('Close').tap();
  await expect.poll(() => page.getByRole('main').last().getByText('Order lamps').count()).toBe(0);
  await page.getByRole('main').getByText('Call the electrician').tap();
  await button('Oct 16, 2026').tap();
  await button('Clear date').tap();
  await button('Close').last().tap();
  await button('Close').tap();
  // One event has moved to October 30 and the other has no date, so nothing is left on the 16th.
  await page.getByText('Nothing planned').waitFor();
  await button('Back').tap();
  await day('October 30', '1 event').waitFor();
  await button('No date (1)').tap();
  await button('Call the electrician').waitFor();
  await page.keyboard.press('Escape');

  await button('Next month').tap();
  await page.getByRole('heading', { name: 'November 2026' }).waitFor();
  // A phone may unload the app in the background. Opened again, it still shows this month.
  await settled(page);
  await page.reload();
  await page.getByRole('heading', { name: 'November 2026' }).waitFor();
  // Today is still in October 2026, as the clock stands still. Choosing 1970 then changes the year
  // and keeps the month.
  await button('Go to today').tap();
  await page.getByRole('heading', { name: 'October 2026' }).tap();
  await button('1970').tap();
  await page.getByRole('heading', { name: 'October 1970' }).waitFor();
});
