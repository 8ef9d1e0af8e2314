/*
 * Writes on new pages in a wide window, once with keys alone and once by marking words with the
 * mouse. In both tests the main question is where the next letter goes: after a block, a dialog or
 * a menu, the focus must be back in the text without a click. The texts found in the article at
 * the end prove it, since a lost focus leaves words out or puts them elsewhere.
 */
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { type Phone, wideWindow } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

let phone: Phone;
beforeEach(async () => {
  phone = await phoneAtHome(wideWindow);
});
afterEach(() => phone.throwAway());

test('a page with every kind of thing is written without touching the mouse', async () => {
  const { page } = phone;
  const { keyboard } = page;
  const press = async (...keys: string[]) => {
    for (const key of keys) await keyboard.press(key);
  };
  const text = page.getByRole('article');
  const inText = () => page.getByRole('textbox', { name: 'Text' }).and(page.locator(':focus')).waitFor();
  // Enter takes whatever is selected in the list, so it has to wait until the wanted option is.
  // Pressed earlier, it could choose another one or break the line.
  const add = async (word: string, name: string | RegExp) => {
    await keyboard.type(`/${word}`);
    await page.getByRole('option', { name, selected: true }).waitFor();
    await press('Enter');
  };
  // Set before the page opens, so that the picture's address is answered here, with a 404, and the
  // test needs no network.
  await page.context().route('https://example.org/**', (route) => route.fulfill({ status: 404 }));
  await page.goto(inject('address'));
  await page.getByRole('button', { name: 'New page', exact: true }).click();
  await inText();

  await add('callout', 'Callout');
  await keyboard.type('Mind the steam');
  await press('Enter');
  await add('code', 'Code');
  await keyboard.type('pour()');
  // A plain Enter belongs to the code itself; with Shift it leaves the block, so that the next
  // slash opens the list again.
  await press('Shift+Enter');
  await add('formula', 'Formula');
  await page.getByRole('textbox', { name: 'Edit formula' }).and(page.locator(':focus')).waitFor();
  await keyboard.type('a^2');
  await press('Enter');
  await inText();
  await add('table', /table$/i);
  for (const word of ['Leaf', 'Minutes', 'green', '3', 'black']) {
    await keyboard.type(word);
    await press('Tab');
  }
  await press('Enter');
  await add('picture', 'Image');
  await page.getByRole('dialog', { name: 'Image' }).waitFor();
  // These keys depend on the order of the dialog's controls: two Tabs and an arrow must lead to
  // where an address can be typed.
  await press('Tab', 'Tab', 'ArrowRight');
  await keyboard.type('https://example.org/tea.png');
  await press('Enter');
  await inText();
  await keyboard.type('The end.');
  // Typing after Escape goes on in the text. The page is made long enough that a blank could scroll it instead.
  await page.setViewportSize({ width: 1280, height: 400 });
  await press('Escape');
  await keyboard.type(' Or not.');

  for (const words of ['Mind the steam', 'pour()', 'Minutes', 'black', 'The end. Or not.']) {
    await text.getByText(words).waitFor();
  }
  await text.locator('.katex').waitFor();
  // Two words to a row: "Leaf" and "Minutes", "green" and "3", then "black" alone in the third.
  expect(await text.getByRole('row').count()).toBe(3);
});

test('one word after another is marked with the mouse, and what is typed goes where one has pressed last', async () => {
  const { page } = phone;
  await page.goto(inject('address'));
  await page.getByRole('button', { name: 'New page', exact: true }).click();
  await page.getByRole('textbox', { name: 'Text' }).and(page.locator(':focus')).waitFor();
  for (let line = 1; line <= 20; line++) {
    await page.keyboard.type(`clause${line}`);
    await page.keyboard.press('Enter');
  }
  // Exact, because "clause1" is also the beginning of "clause10" to "clause19".
  const words = (line: number) => page.getByRole('article').getByText(`clause${line}`, { exact: true });
  // The middle of the line, rounded so that fractions of a pixel don't count as movement when two
  // places are compared.
  const placeOf = async (line: number) => {
    const { y, height } = (await words(line).boundingBox())!;
    return Math.round(y + height / 2);
  };
  const pressTwice = async (line: number) => {
    const { x } = (await words(line).boundingBox())!;
    await page.mouse.dblclick(x + 20, await placeOf(line));
  };
  const colors = page.getByRole('dialog', { name: 'Colors' });
  // The page still scrolls to the last line.
  await settled(page);
  const before = await placeOf(14);
  for (const line of [15, 17]) {
    await pressTwice(line);
    await page.getByRole('button', { name: 'Colors' }).first().click();
    await colors.getByRole('radio', { name: 'Yellow' }).click();
    await colors.waitFor({ state: 'detached' });
  }
  await pressTwice(16);
  await page.getByRole('button', { name: 'Colors' }).first().click();
  await colors.waitFor();
  await pressTwice(18);
  await page.keyboard.type('changed');
  await page.getByRole('article').getByText('changed').waitFor();
  expect([await words(16).count(), await words(18).count()]).toEqual([1, 0]);
  expect(await placeOf(14)).toBe(before);
});
