/*
 * Writes code and formulas into a page and checks how they are drawn. `add` puts a block in by way
 * of the Add dialog, and the typing that follows goes to the new block. The first test reads the
 * colour of a keyword before and after a reload; the second also watches the requests, to see that
 * a formula can't reach beyond the app.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import type { Phone } from './phone.ts';
import { phoneWriting } from './phone_writing.ts';
import { settled } from './settled.ts';

let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneWriting();
  page = phone.page;
});
afterEach(() => phone.throwAway());

/**
 * With a regular expression `exact` has no effect, so such a name may match a part.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const type = (text: string) => page.keyboard.type(text);

async function add(tile: string): Promise<void> {
  await button('Add').tap();
  await page.getByRole('dialog', { name: 'Add' }).getByRole('button', { name: tile, exact: true }).tap();
}

test('code is written line by line and gets the colours of the language that is chosen', async () => {
  await add('Code');
  await type('for room in rooms:');
  await page.keyboard.press('Enter');
  await type('print(room)');
  // Pressed at the end of the line, Tab still indents its beginning: the text is later '
  // print(room)!'.
  await page.keyboard.press('Tab');
  await button('Language: Auto').tap();
  await page.getByRole('radio', { name: 'Python' }).tap();
  // The match is on an element whose whole text is 'in', so it exists when the word has been set
  // apart for its colour.
  const keyword = page.locator('article').getByText('in', { exact: true });
  const inkOf = () => keyword.evaluate((element) => getComputedStyle(element).color);
  await expect.poll(inkOf).toBe('rgb(157, 0, 6)');

  // The caret stands behind the code again.
  await type('!');
  await page.keyboard.press('Shift+Enter');
  await type('Below');
  await settled(page);
  await page.reload();
  await button('Language: Python').waitFor();
  await expect.poll(inkOf).toBe('rgb(157, 0, 6)');
  const text = await page.locator('article').evaluate((article) => article.textContent);
  expect(text).toContain('for room in rooms:\n  print(room)!');
  expect(text).toContain('Below');
});

test('a formula is set, mended and taken back; none opens, loads or hangs anything', async () => {
  const asked: string[] = [];
  // Listens on the context, so requests of a page that a formula might open are counted, too.
  page.context().on('request', (request) => asked.push(request.url()));
  const field = page.getByRole('dialog', { name: 'Edit formula' }).getByRole('textbox');
  // Waits until the dialog is gone, as the next tap is meant for the page beneath it.
  const write = async (formula: string) => {
    await field.fill(formula);
    await button('Done').tap();
    await field.waitFor({ state: 'detached' });
  };
  await add('Formula');
  // The last brace is missing, so the formula can't be drawn and is marked as unread. A tap on it
  // opens it for mending.
  await write('\\frac{a}{2');
  const unread = page.locator('[data-unread]');
  await unread.waitFor();
  await unread.tap();
  await write('\\frac{a}{2}');
  await page.locator('.katex .mfrac').waitFor();

  // A link, a picture from elsewhere, and a macro that calls itself with its argument doubled: x,
  // xx, xxxx and so on without end.
  for (const formula of [
    '\\href{javascript:alert(1)}{x}',
    '\\includegraphics{https://example.org/a.png}',
    '\\def\\a#1{\\a{#1#1}}\\a{x}',
  ]) {
    await button(/^Edit formula/).tap();
    await write(formula);
    await button(`Edit formula: ${formula}`).waitFor();
  }
  // The endless macro is the last one set, and it must end up as unread.
  await unread.waitFor();
  expect(await page.locator('article').locator('a, img').count()).toBe(0);
  expect(asked.filter((address) => !address.startsWith(inject('address')))).toEqual([]);

  await button('Undo').tap();
  // One step back from the macro is the picture. The dot in the pattern stands for the backslash.
  await button(/^Edit formula: .includegraphics/).waitFor();
});
