/*
 * Writes one sentence by touch and another by keys, with a formula, a date and two linked pages
 * among the words. It then moves the date, renames a linked page on that page itself, and expects
 * the new name in the sentence, also after a reload. The steps build on the text and the caret
 * that earlier ones leave behind, so their order matters.
 */
import { expect, inject, test } from 'vitest';
import { Finger } from './finger.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

test('with the thumb alone a sentence gets a formula, a day and a page, and with keys alone another', async () => {
  const phone = await phoneAtHome();
  const { page } = phone;
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const sheet = (name: string) => page.getByRole('dialog', { name });
  const link = (name: string) => page.getByRole('link', { name, exact: true });
  // `last` keeps to a single article while that of another page is still in the document.
  const text = page.getByRole('article').last();
  const type = (words: string) => page.keyboard.type(words);
  const add = async (tile: string) => {
    await button('Add').tap();
    await sheet('Add').getByRole('button', { name: tile, exact: true }).tap();
    // What is tapped or typed next must not meet a sheet that is still closing.
    await sheet('Add').waitFor({ state: 'detached' });
  };

  await page.goto(inject('address'));
  await button('New page').tap();
  await page.getByRole('toolbar').waitFor();
  await type('So pi is');
  // The page is still on its way in.
  await settled(page);
  // The word in the middle, "pi", becomes the formula: the sentence checked at the end still
  // begins with "So" and goes on with "is on".
  await (await Finger.on(page)).doubleTap(text.getByText('So pi is'));
  await button('Formula').tap();
  await text.locator('.katex').waitFor();
  // The formula was made in the middle of the line; the next words belong at its end.
  await page.keyboard.press('End');
  await type(' on ');
  await add('Date');
  await type(', see ');
  await add('Linked document');
  await sheet('Linked document').getByRole('textbox', { name: 'Search' }).fill('started');
  await button('Getting started').tap();
  await link('Getting started').waitFor();
  await type('.');

  await text.getByRole('button', { name: /20\d\d$/ }).tap();
  await sheet('Date').getByRole('button', { name: 'Next month' }).tap();
  // Passes over a 15 that lies in an inert part of the sheet, where a tap would do nothing. The
  // pattern fits the whole text, so that no longer label with a 15 in it is taken.
  await sheet('Date').locator('button:not([inert] *)', { hasText: /^15$/ }).tap();
  await sheet('Date').getByRole('button', { name: 'Close' }).tap();
  await text.getByRole('button', { name: / 15, / }).waitFor();

  // Closing the sheet must give the caret back behind the full stop, or these words would land
  // elsewhere.
  await type(' Then @pack');
  // Enter takes the suggestion that is selected; pressed too early, it would act on the text
  // instead.
  await page.getByRole('option', { name: 'Packing list', selected: true }).waitFor();
  await page.keyboard.press('Enter');
  await type('.');

  await link('Getting started').tap();
  await button('Getting started').tap();
  await sheet('Rename').getByRole('textbox').fill('Floor plan');
  await page.keyboard.press('Enter');
  await button('Floor plan').waitFor();
  // The sheet's own step back comes first.
  await settled(page);
  await page.goBack();
  // The sentence itself was not touched: the link has to take the new name from the page that it
  // leads to.
  await link('Floor plan').waitFor();
  await settled(page);
  await page.reload();
  await link('Packing list').waitFor();
  // Formula and mentions can bring line breaks into `innerText`; the `s` flag lets `.*` run across
  // them.
  await expect
    .poll(() => text.innerText())
    .toMatch(/^So .* is on .* 15, 20\d\d, see .*Floor plan\. Then .*Packing list\.$/s);

  // Whoever only reads, and looks at a date, has no keyboard afterwards.
  await text.getByRole('button', { name: / 15, / }).tap();
  await sheet('Date').getByRole('button', { name: 'Close' }).tap();
  await sheet('Date').waitFor({ state: 'detached' });
  await settled(page);
  // A focused text area is what would bring up a phone's keyboard.
  expect(await page.evaluate(() => document.activeElement?.matches('textarea'))).toBe(false);
  await phone.throwAway();
});
