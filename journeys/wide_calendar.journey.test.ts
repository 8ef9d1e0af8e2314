/*
 * Drives the month calendar in a wide window, with the mouse and with keys, and checks what the
 * page shows afterwards. Before each test a new calendar is made in a page whose date stands still
 * at 14 October 2026, so the days and labels below can be fixed numbers. The helpers look up
 * `page` when they are called, not when they are defined, which is why they can stand below the
 * hook that sets it.
 */
import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { type Phone, wideWindow } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneAtHome({ ...wideWindow, timezoneId: 'Europe/Berlin' });
  page = phone.page;
  // Before the clocks change, on 25 October.
  await page.clock.setFixedTime('2026-10-14T12:00:00+02:00');
  await page.goto(inject('address'));
  await button('Add a page inside', page.getByRole('treeitem')).click();
  await button('Calendar').click();
  await day(14).waitFor();
});
afterEach(() => phone.throwAway());

const button = (name: string, within: Page | Locator = page) =>
  within.getByRole('button', { name, exact: true });
/** The months beside the one in sight have some of its days, too. */
const day = (date: number) => page.locator(`button[aria-label*="October ${date}, 2026"]:not([inert] *)`);
const card = (name: string) => button(name, page.getByRole('listitem'));
/** What lies on a day, by its name. */
const onDay = (date: number, name: string) =>
  page
    .locator('[data-day]')
    .filter({ has: day(date) })
    .getByRole('listitem')
    .getByText(name, { exact: true });
const editor = () => page.getByRole('dialog', { name: 'Add an event' });
const name = () => editor().getByRole('textbox', { name: 'Name' });

/**
 * Both places are measured before the button goes down, so the drop goes to where the day lay
 * before anything moved. The ten steps give the page a run of mouse moves between press and
 * release.
 */
async function drag(thing: Locator, to: Locator): Promise<void> {
  const [from, target] = [(await thing.boundingBox())!, (await to.boundingBox())!];
  await page.mouse.move(from.x + 20, from.y + 10);
  await page.mouse.down();
  await page.mouse.move(target.x + 40, target.y + 60, { steps: 10 });
  await page.mouse.up();
}

// The event crosses the change of the clocks twice, from the 16th to the 28th and back to the
// 22nd, where it must still say 12:00 PM.
test('a new event is written beside its card, once, and keeps its time on another day', async () => {
  await day(16).click({ button: 'right' });
  await expect.poll(() => name().evaluate(hasFocus)).toBe(true);
  await page.keyboard.type('Order lamps');
  await button('Oct 16, 2026', editor()).click();
  await page.getByRole('switch', { name: 'Include time' }).click();
  await page.keyboard.press('Escape');
  await button('Oct 16, 2026 12:00 PM', editor()).waitFor();
  await page.keyboard.press('Escape');
  await editor().waitFor({ state: 'detached' });

  await drag(card('Order lamps'), day(28));
  await onDay(28, 'Order lamps').waitFor();
  // The same with keys, which stay on the card.
  await card('Order lamps').focus();
  // Space picks the card up and puts it down; the arrows go one day on and one week back: 28 + 1 -
  // 7 = 22.
  for (const key of ['Space', 'ArrowRight', 'ArrowUp', 'Space']) {
    await page.keyboard.press(key);
    await settled(page);
  }
  await onDay(22, 'Order lamps').waitFor();
  await expect.poll(() => card('Order lamps').evaluate(hasFocus)).toBe(true);
  // `count()` doesn't wait, so it comes after the focus was seen on the card: neither the drag nor
  // the keys may have opened the editor.
  expect(await editor().count()).toBe(0);

  await page.reload();
  await card('Order lamps').click();
  await page.waitForURL('**/MobileRowDetailPage?*');
  await button('Oct 22, 2026 12:00 PM').or(page.getByText('Oct 22, 2026 12:00 PM')).first().waitFor();
  await page.goBack();
  await day(30).click({ button: 'right' });
  // Typed without waiting for the focus, unlike above: the first letter must not get lost while
  // the editor opens.
  await page.keyboard.type('Pay');
  await expect.poll(() => name().inputValue()).toBe('Pay');
  await button('Open as a page', editor()).click();
  await page.waitForURL('**/MobileRowDetailPage?*');
  await page.goBack();
  await card('Pay').waitFor();
  expect(await editor().count()).toBe(0);
});

test('a day tells of all its events, and the "+" under the mouse makes one', async () => {
  for (const event of ['A', 'B', 'C', 'D', 'E']) {
    await day(14).hover({ position: { x: 90, y: 12 } });
    await button('Add an event').click();
    await editor().waitFor();
    await page.keyboard.type(event);
    await expect.poll(() => name().inputValue()).toBe(event);
    await page.keyboard.press('Escape');
    await editor().waitFor({ state: 'detached' });
  }
  const shown = page
    .locator('[data-day]')
    .filter({ has: day(14) })
    .getByRole('listitem');
  const more = shown.last();
  await expect.poll(() => more.textContent()).toMatch(/^\d more$/);
  // The last item is no event but the number of those left out. Three cards and "2 more" are four
  // items: 4 - 1 + 2 = 5.
  expect((await shown.count()) - 1 + Number.parseInt((await more.textContent())!, 10)).toBe(5);
  await more.click();
  await page.waitForURL('**/calendar_events?*');
  for (const event of ['A', 'B', 'C', 'D', 'E'])
    await page.getByText(event, { exact: true }).last().waitFor();
});

const hasFocus = (element: Element) => element === document.activeElement;
