/*
 * Sets a date with a reminder in one time zone and opens the same profile in another. The two
 * phones follow each other, so the helpers take the page as an argument and each test step says
 * which one it means.
 */
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

const address = inject('address');
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
/**
 * Counted from zero: the row after the header, and the third cell in it.
 */
const dateCell = (page: Page) => page.getByRole('row').nth(1).getByRole('gridcell').nth(2);

test('a day chosen in Tokyo is the same day in New York, and still has the reminder that was chosen last', async () => {
  const phone = await phoneAtHome({ timezoneId: 'Asia/Tokyo' });
  const { page } = phone;
  await page.goto(address);
  await button(page, 'Add a page inside').first().tap();
  await button(page, 'Grid').tap();
  await dateCell(page).tap();
  await button(page, 'Next month').tap();
  // The neighbouring months may be drawn as well but are inert, and their 15th must not be tapped.
  await page.locator('[role="dialog"] button:not([inert] *)', { hasText: /^15$/ }).tap();
  await button(page, /^Reminder/).tap();
  await page.getByRole('radio', { name: '1 day before' }).tap();
  // The sheet closes before all is stored.
  await page.keyboard.press('Escape');
  await dateCell(page).getByLabel('This date has a reminder').waitFor();
  const day = await dateCell(page).textContent();
  expect(day).toMatch(/ 15, /);
  await settled(page);
  const table = page.url();
  // Closed before the same profile is opened again below.
  await phone.context.close();

  const abroad = await Phone.unpack({ timezoneId: 'America/New_York' }, phone.profile);
  await abroad.page.goto(table);
  // Midnight on the 15th in Tokyo is still the 14th in New York, so a day kept as a moment would
  // show another date here.
  await expect.poll(() => dateCell(abroad.page).textContent()).toBe(day);
  await dateCell(abroad.page).tap();
  await expect.poll(() => abroad.page.getByRole('dialog').textContent()).toContain('1 day before');
  await abroad.throwAway();
  await phone.throwAway();
});
