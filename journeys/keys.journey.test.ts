import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { type Phone, wideWindow } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

/** Uses the app by keys alone: after whatever is chosen, something must still have the focus. */
let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneAtHome(wideWindow);
  page = phone.page;
  await page.goto(inject('address'));
});
afterEach(() => phone.throwAway());

const button = (name: string) => page.getByRole('button', { name, exact: true });
const focused = () =>
  page.evaluate(() => (document.activeElement!.ariaLabel || document.activeElement!.textContent)?.trim());
const press = async (...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};
async function walkTo(name: string): Promise<void> {
  while ((await focused()) !== name) await press('Tab');
}
/** Chooses an entry of the menu that is opening, and says yes where it asks. */
async function choose(entry: string, isAsked = false): Promise<void> {
  await button(entry).waitFor();
  await walkTo(entry);
  await press('Enter');
  if (isAsked) {
    await page.getByRole('dialog').getByText('Cancel').waitFor();
    await walkTo(entry);
    await press('Enter');
  }
  await settled(page);
}

/** What is open on top, and what it offers. */
const offered = () =>
  page.evaluate(() => {
    const layer = [...document.querySelectorAll<HTMLElement>('[data-layer]:not([inert])')].at(-1)!;
    const names = [...layer.querySelectorAll('button')].map(
      (button) => button.ariaLabel || button.textContent,
    );
    return { id: layer.dataset.layer, names: names.map((name) => name.trim()) };
  });

/** Tries each entry of the menu to which `walk` leads, and checks that something has the focus afterwards. */
async function tryMenu(walk: () => Promise<void>): Promise<void> {
  const { id } = await offered();
  const open = async () => {
    await walk();
    await press('Enter');
    await settled(page);
    return (await offered()).names.filter((name) => name && name !== 'Close');
  };
  const leave = async () => {
    while ((await offered()).id !== id) {
      await press('Escape');
      await settled(page);
    }
  };
  const names = await open();
  expect(names.length).toBeGreaterThan(3);
  await leave();
  for (const name of names) {
    // What was done before may have changed the menu.
    if ((await open()).includes(name)) {
      await walkTo(name);
      await press('Enter');
      await settled(page);
    }
    await leave();
    expect(await page.locator('[data-layer]:not([inert]) :focus').count(), name).toBe(1);
  }
}

test('in a table the focus goes on from the column that has taken the place', async () => {
  await button('Add a page inside').click();
  await button('Grid').click();
  await page.getByRole('columnheader', { name: 'Status' }).waitFor();
  await walkTo('Properties');
  // From the first cell up to the heads, and on to "Status".
  await press('Tab', 'ArrowDown', 'ArrowUp', 'ArrowRight');
  for (const [entry, then] of [
    ['Duplicate', 'Status'],
    ['Hide', 'Status'],
    ['Delete', 'Date'],
    ['Delete', 'Name'],
  ] as const) {
    await press('Enter');
    await choose(entry, entry === 'Delete');
    await expect.poll(focused, { message: entry }).toBe(then);
  }
});

test('on a board and at home it stays with what was changed, or what is next to it', async () => {
  await walkTo('Add a page inside');
  await press('Enter');
  await choose('Board');
  await button('New group').waitFor();
  await walkTo('New group');
  await press('Enter');
  await page.keyboard.type('Later');
  await press('Enter');
  await page.getByRole('region', { name: 'Later' }).waitFor();
  await expect.poll(focused).toBe('New group');
  // Past the group itself and its name, to its menu.
  await walkTo('In progress');
  await press('Tab', 'Tab', 'Enter');
  await choose('Hide');
  await expect.poll(focused).toContain('Done');
});

test('whatever is chosen in a menu, there is something to go on from', async () => {
  await button('Add a page inside').click();
  await button('Grid').click();
  await page.getByRole('columnheader', { name: 'Status' }).waitFor();
  await tryMenu(async () => {
    await walkTo('Properties');
    await press('Tab', 'ArrowDown', 'ArrowUp', 'ArrowRight');
  });
  await tryMenu(async () => {
    await walkTo('Properties');
    await press('Shift+Tab');
  });
});
