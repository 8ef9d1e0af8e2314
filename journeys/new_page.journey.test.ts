/*
 * Checks that writing can begin with the tap itself, and that nothing typed is lost while the core
 * is busy. Both journeys keep one order: the core's line is prepared before the app opens, the
 * core is made busy just before a tap, and it goes on once the text is typed; then the text is
 * awaited on the screen. The first also counts the focus that falls within a tap, and sees a
 * refused request bring a message without a keyboard.
 */
import { afterEach, expect, inject, test } from 'vitest';
import { holdCoreLine, letCoreGoOn, makeCoreBusy } from './core_line.ts';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { makeCoreRefusable, refuse } from './refusing_core.ts';
import { settled } from './settled.ts';

declare global {
  interface Window {
    /** The text fields that got the focus while a tap lasted. */
    focusedInTap: number;
  }
}

let phone: Phone;
afterEach(() => phone.throwAway());

test('a tap on “New page” brings the keyboard at once, and what is typed before the page opens stands there', async () => {
  phone = await phoneAtHome();
  const { page } = phone;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await holdCoreLine(page);
  // Has to come before `goto`: an init script runs only in documents that are opened after it was
  // added.
  await makeCoreRefusable(page);
  await page.addInitScript(() => {
    let isTapped = false;
    window.focusedInTap = 0;
    // Captured at the window, the click raises the flag before the button's own handlers run. The
    // timer lowers it in a later task, so a focus that waits for the core's answer is not counted.
    const follow = () => {
      isTapped = true;
      setTimeout(() => {
        isTapped = false;
      });
    };
    window.addEventListener('click', follow, { capture: true });
    window.addEventListener('focusin', ({ target }) => {
      if (isTapped && target instanceof HTMLTextAreaElement) window.focusedInTap++;
    });
  });
  await page.goto(inject('address'));
  await button('New page').waitFor();

  await makeCoreBusy(page);
  await button('New page').tap();
  await expect.poll(() => page.evaluate(() => window.focusedInTap)).toBe(1);
  await page.keyboard.type('# At once');
  await letCoreGoOn(page);
  const heading = (name: string) => page.getByRole('article').getByRole('heading', { name, exact: true });
  await heading('At once').waitFor();
  await page.keyboard.type(', and on');
  await heading('At once, and on').waitFor();

  await button('Back').tap();
  await button('Add a page inside').first().tap();
  await button('Document').tap();
  // The document is still the same one, so the count goes on from the first tap: 1 + 1.
  await expect.poll(() => page.evaluate(() => window.focusedInTap)).toBe(2);
  await page.getByRole('toolbar').waitFor();

  await button('Back').tap();
  await refuse(page, 'CreateView');
  await button('New page').tap();
  await page.getByRole('status').getByText(/\w/).waitFor();
  expect(await page.locator('textarea:focus').count(), 'no text, no keyboard').toBe(0);
});

test('what was typed is there also when one has left before there was a line for it', async () => {
  phone = await phoneAtHome();
  const { page } = phone;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await holdCoreLine(page);
  await page.goto(inject('address'));
  await button('New page').waitFor();
  await makeCoreBusy(page, 'OpenDocument');
  await button('New page').tap();
  await button('Back').waitFor();
  await page.keyboard.type('Milk');
  // One leaves while `OpenDocument` is held up, so the text has to find its way into a page that
  // is no longer on the screen.
  await button('Back').tap();
  await letCoreGoOn(page);
  await page.getByRole('treeitem', { name: 'Milk' }).tap();
  await page.getByRole('article').getByText('Milk').waitFor();
  await button('Back').tap();

  await button('Add a page inside').first().tap();
  await button('Board').tap();
  await button('New card').first().waitFor();
  await settled(page);
  await makeCoreBusy(page, 'GetCell');
  await button('New card').first().tap();
  await button('Close').waitFor();
  await page.keyboard.type('Lamp');
  await button('Close').tap();
  await letCoreGoOn(page);
  await page.getByRole('listitem').getByRole('button', { name: 'Lamp' }).waitFor();
});
