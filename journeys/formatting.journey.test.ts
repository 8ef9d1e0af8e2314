/*
 * Drives the text editor of a phone the way a person does: formatting words through the "Aa" menu
 * and its sheets, adding blocks from the "Add" sheet, and finding emojis by key. Before each test
 * `phoneWriting` hands over a phone with a page to write in and leave to use the clipboard, and
 * afterwards the phone is thrown away. Small helpers find things by role and name, and `lookOf`
 * reads the computed style, so that the tests judge what a person sees and not how the editor
 * stores it.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Finger } from './finger.ts';
import type { Phone } from './phone.ts';
import { phoneWriting } from './phone_writing.ts';
import { settled } from './settled.ts';

let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneWriting({ permissions: ['clipboard-read', 'clipboard-write'] });
  page = phone.page;
});
afterEach(() => phone.throwAway());

/**
 * Has to be exact: "Link" would otherwise also match "Copy link" and "Remove link".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const sheet = (name: string) => page.getByRole('dialog', { name });
const type = (text: string) => page.keyboard.type(text);
const words = (text: string) => page.locator('article').getByText(text, { exact: true });
/**
 * Returns plain strings that were read at that moment, so two looks can be compared with `toEqual`
 * even across a reload.
 */
const lookOf = (text: string) =>
  words(text).evaluate((element) => {
    const { color, backgroundColor, textDecorationLine } = getComputedStyle(element);
    return { color, backgroundColor, textDecorationLine };
  });

/** Chooses in the "Aa" menu, which then makes room for a sheet. */
async function choose(name: string): Promise<void> {
  await button('Text style').tap();
  // More than one button can carry the name; the last in the document is the one meant.
  await button(name).last().tap();
}

test('a link is made, changed, copied, opened and removed with the thumb', async () => {
  await type('plan');
  await (await Finger.on(page)).doubleTap(words('plan'));
  await choose('Link');
  const address = sheet('Edit link').getByRole('textbox', { name: 'Address' });
  // An address that isn't one raises an alert and leaves the sheet open, so the same field can be
  // filled again.
  await address.fill('no link');
  await button('Done').tap();
  await sheet('Edit link').getByRole('alert').waitFor();
  await address.fill('example.org/plan');
  await button('Done').tap();
  // Goes on behind the link. The last step of this test depends on it: only without a link do
  // "floor plan" and " b" become one text again.
  await type(' b');
  await expect.poll(async () => (await lookOf('plan')).textDecorationLine).toBe('underline');

  await words('plan').tap();
  await sheet('Edit link').getByRole('textbox', { name: 'Link text' }).fill('floor plan');
  await button('Done').tap();
  await words('floor plan').tap();
  await button('Copy link').tap();
  await sheet('Edit link').waitFor({ state: 'detached' });
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('example.org/plan');

  await page.context().route('http://example.org/**', (route) => route.fulfill({ body: 'The plan' }));
  await words('floor plan').tap();
  // The waiting begins before the tap, or the new page could open unnoticed.
  const opened = page.context().waitForEvent('page');
  await button('Open link').tap();
  expect((await opened).url()).toBe('http://example.org/plan');
  await (await opened).close();
  await button('Remove link').tap();
  await words('floor plan b').waitFor();
});

test('words get colours, which are there after a reload, and lose them', async () => {
  await type('now');
  await (await Finger.on(page)).doubleTap(words('now'));
  // Taken before any colour is chosen: the base for the coloured look, and what "Default" must
  // lead back to.
  const plain = await lookOf('now');
  const colors = (title: string) => sheet('Colors').getByRole('radiogroup', { name: title });
  await button('Colors').tap();
  await colors('Text color').getByRole('radio', { name: 'Red' }).tap();
  await colors('Background color').getByRole('radio', { name: 'Gold' }).tap();
  const coloured = { ...plain, color: 'rgb(219, 54, 54)', backgroundColor: 'rgb(255, 224, 136)' };
  expect(await lookOf('now')).toEqual(coloured);
  await settled(page);
  await page.reload();
  await words('now').waitFor();
  expect(await lookOf('now')).toEqual(coloured);

  await (await Finger.on(page)).doubleTap(words('now'));
  await choose('Text color');
  await colors('Text color').getByRole('radio', { name: 'Default' }).tap();
  await colors('Background color').getByRole('radio', { name: 'Default' }).tap();
  await button('Done').tap();
  await expect.poll(() => lookOf('now')).toEqual(plain);
});

test('each tile adds its block, and one writes on in it', async () => {
  // Opening and closing the sheet without a choice must give the caret back, as "Begin" is typed
  // with no tap in between.
  await button('Add').tap();
  await button('Close').tap();
  await type('Begin');
  const names = [
    ...['Heading 1', 'Heading 2', 'Heading 3', 'Text', 'Checkbox', 'Quote'],
    ...['Bulleted', 'Numbered', 'Toggle', 'Divider', 'Callout', 'Outline'],
  ];
  for (const name of names) {
    await button('Add').tap();
    await sheet('Add').getByRole('button', { name, exact: true }).tap();
    // Typing while the sheet is still there could send the keys to it instead of the new block.
    await sheet('Add').waitFor({ state: 'detached' });
    await type(`in ${name}`);
  }
  // Each text names the tile it was typed after, so a wrong block or a lost caret shows at once. A
  // divider holds no text: "in Divider" stands in a block behind it.
  expect(await page.getByRole('article').ariaSnapshot()).toBe(`- article "Untitled":
  - text: Begin
  - heading "in Heading 1" [level=1]
  - heading "in Heading 2" [level=2]
  - heading "in Heading 3" [level=3]
  - text: in Text
  - list:
    - listitem:
      - checkbox "in Checkbox"
      - text: in Checkbox
  - blockquote: in Quote
  - list:
    - listitem:
      - img "•"
      - text: in Bulleted
  - list:
    - listitem: 1. in Numbered
  - list:
    - listitem:
      - button "in Toggle" [expanded]
      - text: in Toggle
  - separator
  - button "Actions"
  - text: in Divider
  - button "Emoji 📌": 📌
  - text: in Callout
  - button "Actions"
  - navigation "Outline":
    - button "in Heading 1"
    - button "in Heading 2"
    - button "in Heading 3"
  - button "Actions"
  - text: in Outline`);
});

test('people with real keys find emojis beside the caret', async () => {
  await type('Hello ');
  await page.keyboard.press('Control+Alt+e');
  // The emoji takes the caret's place and the writing goes on behind it: "Hello " and "!" end up
  // as "Hello 😀!".
  await sheet('Emoji').getByRole('button', { name: 'grinning face', exact: true }).click();
  await sheet('Emoji').waitFor({ state: 'detached' });
  await type('!');
  await page.getByRole('article').getByText('Hello 😀!').waitFor();
});
