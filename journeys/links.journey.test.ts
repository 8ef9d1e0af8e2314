/*
 * Follows links through writing, reading and reloading. The first test types a link as Markdown,
 * changes its address in the dialog beside it, and removes it in the end by keys alone. The second
 * uses the address of one of the app's own pages, which becomes a mention when pasted and opens in
 * the same tab when words lead there. Both start on a new phone with a wide window, and the first
 * lets the app settle before each reload, because its changes must outlast it.
 */
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { addressOf } from './address_of.ts';
import { type Phone, wideWindow } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

let phone: Phone;
beforeEach(async () => {
  phone = await phoneAtHome(wideWindow);
  await phone.page.goto(inject('address'));
});
afterEach(() => phone.throwAway());

test('a link’s address stands beside it, to be changed and taken away, also after a reload', async () => {
  const { page } = phone;
  const { keyboard } = page;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  // The name has to end in "link", in capitals or not, so the dialog is found under more than one
  // heading.
  const menu = page.getByRole('dialog', { name: /link$/i });
  const address = menu.getByRole('textbox');
  const text = page.locator('article');
  const words = text.getByText('the shop at the harbor');
  await button('New page').click();
  await page.getByRole('toolbar').waitFor();
  await keyboard.type('Lamps: [the shop at the harbor](northroom.studio/lamps) keeps six');

  await words.click();
  await expect.poll(() => address.inputValue()).toBe('northroom.studio/lamps');
  await settled(page);
  // Measured after the page has settled, since a dialog on the move would give a wrong place. It
  // must begin 5 pixels to the right of the words, give or take half a pixel: words that end at
  // 300 want it at 305. Its top lies below the line.
  const [line, box] = [(await words.boundingBox())!, (await menu.boundingBox())!];
  expect(box.x).toBeCloseTo(line.x + line.width + 5, 0);
  expect(box.y).toBeGreaterThan(line.y + line.height);
  await address.fill('the shop');
  await menu.getByText("This isn't a link").waitFor();
  // Enter must not close the dialog while the text is no address: the next `fill` needs the same
  // field.
  await keyboard.press('Enter');
  await address.fill('example.org');
  await keyboard.press('Enter');
  await menu.waitFor({ state: 'detached' });
  // The writing goes on behind it.
  await keyboard.type(' now');
  await text.getByText('the shop at the harbor now keeps six').waitFor();

  // Whoever only reads is shown it, too. A double click leads there.
  await button('Done').click();
  await settled(page);
  await page.reload();
  const link = page.getByRole('link', { name: 'the shop at the harbor' });
  // The wait for the new tab starts before the double click; started afterwards, it could miss a
  // tab that opens at once.
  const [opened] = await Promise.all([phone.context.waitForEvent('page'), link.dblclick()]);
  await opened.close();
  await link.click();
  await expect.poll(() => address.inputValue()).toBe('example.org');
  // Half an address outlasts a narrow window.
  await address.fill('example.org/la');
  await page.setViewportSize({ width: 500, height: 800 });
  // These keys go to whatever has the focus. They reach the address if the field and its text have
  // outlived the new layout: `example.org/la` and `mps` make the `example.org/lamps` that is read
  // further down.
  await keyboard.type('mps');
  await page.setViewportSize(wideWindow.viewport);
  // A click beside the dialog closes it and must keep the new address, though Enter was never
  // pressed.
  await page.mouse.click(100, 700);
  await menu.waitFor({ state: 'detached' });

  // With keys alone.
  await words.click({ position: { x: 100, y: 10 } });
  await menu.waitFor();
  // Escape has to leave the caret in the link, for Ctrl+K then opens the dialog with that link's
  // address.
  await keyboard.press('Escape');
  await menu.waitFor({ state: 'detached' });
  await keyboard.press('ControlOrMeta+k');
  await expect.poll(() => address.inputValue()).toBe('example.org/lamps');
  // One Tab leads from each to the next, in this order, and the loop ends on "Remove link", which
  // the Enter after it presses. A focused element without text is taken for the expected one, as
  // there is nothing to compare.
  for (const name of ['Clear', 'Open link', 'Copy link', 'Remove link']) {
    await keyboard.press('Tab');
    await expect
      .poll(() =>
        menu
          .locator(':focus')
          .textContent()
          .then((text) => text || name),
      )
      .toBe(name);
  }
  await keyboard.press('Enter');
  await menu.waitFor({ state: 'detached' });
  // Links are elements of their own only while nobody writes.
  await button('Done').click();
  await settled(page);
  await page.reload();
  await text.getByText('Lamps: the shop at the harbor now keeps six').waitFor();
  // `count` does not wait, so the line before it does: on a page that is not yet drawn, 0 would
  // prove nothing.
  expect(await page.getByRole('link').count()).toBe(0);
});

test('the address of one’s own page becomes a mention, and words that lead there open it in place', async () => {
  const { page, context } = phone;
  const { keyboard } = page;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const text = page.getByRole('article');
  const write = async (words: string) => {
    await button('New page').click();
    // Keys go to whatever has the focus, so the new page's text must have it before the typing
    // starts.
    await page.getByRole('textbox', { name: 'Text' }).and(page.locator(':focus')).waitFor();
    await keyboard.type(words);
  };
  // Half a screen wide. If the app left Ctrl+K to the browser, the address bar would get the focus.
  await page.setViewportSize({ width: 640, height: 800 });
  await write('Sources');
  const address = await addressOf(page, 'Sources');
  await button('Back').click();
  await settled(page);

  await write('After ');
  // Lets the page's script write to the clipboard without a question that nobody would answer.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.evaluate((copied) => navigator.clipboard.writeText(copied), address);
  await keyboard.press('ControlOrMeta+v');
  await text.getByText('Sources').waitFor();
  await keyboard.type(' read on here');
  // Selects the last word, "here", which alone becomes the link.
  await keyboard.press('ControlOrMeta+Shift+ArrowLeft');
  await keyboard.press('ControlOrMeta+k');
  const menu = page.getByRole('dialog', { name: /link$/i });
  await menu.getByRole('textbox').fill(address);
  await keyboard.press('Enter');
  await menu.waitFor({ state: 'detached' });
  await text.getByText('here', { exact: true }).click();
  await menu.getByRole('button', { name: 'Open link' }).click();
  // The same tab must show the page, and no second one may have opened, unlike the double click on
  // a foreign address in the first test.
  await expect.poll(() => page.url()).toBe(address);
  expect(context.pages().length).toBe(1);
});
