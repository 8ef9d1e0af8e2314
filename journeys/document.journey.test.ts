/*
 * Drives the writing of a page on a phone, by keys, toolbar and finger, and checks that what was
 * written outlives reloads, a loss of power and a core that is busy or refuses. A fresh phone is
 * made before each test and thrown away after it, and the small helpers share it through `phone`
 * and `page`. Results are read mostly as an accessibility tree or as text, and in two tests also
 * as a picture. Before a reload the helpers wait until the page has settled, or else the reload
 * could cut off what is still being saved.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { addressOf } from './address_of.ts';
import { changeInCore, holdCoreLine, letCoreGoOn, makeCoreBusy } from './core_line.ts';
import { deepPage, endsInSight } from './deep_page.ts';
import { Finger } from './finger.ts';
import { pasteBlocks } from './paste_blocks.ts';
import type { Phone } from './phone.ts';
import { phoneWriting } from './phone_writing.ts';
import { makeCoreRefusable, refuse } from './refusing_core.ts';
import { settled } from './settled.ts';
import { keyboardHeight } from './soft_keyboard.ts';

let phone: Phone;
let page: Page;
// The helpers below look up `page` when they are called, so they follow the phone of the current
// test. The core is prepared here for the tests that call `refuse` and `changeInCore` later.
beforeEach(async () => {
  phone = await phoneWriting({ permissions: ['clipboard-read', 'clipboard-write'] }, async (page) => {
    await makeCoreRefusable(page);
    await holdCoreLine(page);
  });
  page = phone.page;
});
afterEach(() => phone.throwAway());

const button = (name: string) => page.getByRole('button', { name, exact: true });
const toolbar = () => page.getByRole('toolbar');
const article = () => page.getByRole('article');
const type = (text: string) => page.keyboard.type(text);
/**
 * Each key is awaited before the next, since the order decides what a second Enter or a Tab does.
 */
const press = async (...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};
/** What a person hears who can't see the page: blocks, their kinds and their texts. */
const content = () => article().ariaSnapshot();

async function reload(): Promise<void> {
  await settled(page);
  await page.reload();
  await article().waitFor();
}

/** All that is on the page, down to the last pixel. */
async function picture(): Promise<string> {
  // Text drawn before its font has come would look different and make two pictures of the same
  // page unequal.
  await page.evaluate(() => document.fonts.ready);
  return (await article().screenshot({ animations: 'disabled' })).toString('base64');
}

/** Puts the keyboard away, opens the page anew, and makes sure that it looks as before. */
async function checkThatAllIsKept(): Promise<void> {
  // The picture is taken without keyboard and toolbar. This button must therefore be in sight when
  // the function is called.
  await button('Hide keyboard').tap();
  await toolbar().waitFor({ state: 'detached' });
  await settled(page);
  const before = await picture();
  await page.reload();
  await article().waitFor();
  // The comparison happens inside the poll, so a failure reports `false` and not two long base64
  // strings. It is repeated because a page just opened may need a moment until it looks finished.
  await expect.poll(async () => (await picture()) === before).toBe(true);
}

/**
 * Both the test with keys and the one with the toolbar must end in this same tree, so a change to
 * one way of writing has to hold for the other too.
 */
const written = `- article "Untitled":
  - heading "Plan" [level=1]
  - list:
    - listitem:
      - img "•"
      - text: one
      - list:
        - listitem:
          - img "•"
          - text: two
          - list:
            - listitem:
              - img "•"
              - text: three
  - list:
    - listitem:
      - checkbox "buy milk"
      - text: buy milk
  - blockquote: Rest.`;

test('a page is written with the keys alone, and kept', async () => {
  await type('# Plan');
  await press('Enter');
  await type('- one');
  await press('Enter', 'Tab');
  await type('two');
  await press('Enter', 'Tab');
  await type('three');
  // The first Enter begins an empty item on the third level. The other three lead it out, one
  // level at a time, until the line stands outside the list and can become a checkbox.
  await press('Enter', 'Enter', 'Enter', 'Enter');
  await type('[] buy milk');
  // The second Enter, on a checkbox without text, ends that list, so that the quote begins on a
  // plain line.
  await press('Enter', 'Enter');
  await type('" Rest.');
  expect(await content()).toBe(written);
  await checkThatAllIsKept();
  expect(await content()).toBe(written);
});

test('the same page is written with the toolbar', async () => {
  const choose = async (...names: string[]) => {
    await button('Text style').tap();
    for (const name of names) await button(name).tap();
  };
  // The style menu takes the keyboard's place, so the keyboard is called back before writing goes
  // on.
  const nextLine = async (text: string) => {
    await button('Show keyboard').tap();
    await press('Enter');
    await type(text);
  };
  await type('Plan');
  await choose('H1, heading 1');
  await nextLine('one');
  await choose('Bulleted list');
  await nextLine('two');
  await choose('Indent');
  await press('Enter');
  await type('three');
  await choose('Indent');
  await press('Enter');
  // The new line inherits the third level from "three". Two steps out bring it to the first, where
  // the checkbox belongs in the expected tree.
  await choose('Outdent', 'Outdent');
  await type('buy milk');
  await button('Checkbox').tap();
  await press('Enter');
  await type('Rest.');
  await choose('Quote');
  expect(await content()).toBe(written);
  // `choose` has left the menu open, but the check begins by tapping "Hide keyboard", so the
  // keyboard must be back first.
  await button('Show keyboard').tap();
  await checkThatAllIsKept();
});

test('the toolbar stands on the keyboard, and its menu takes the keyboard’s place', async () => {
  const bottom = async () => {
    const box = await toolbar().boundingBox();
    return box!.y + box!.height;
  };
  // The toolbar's lower edge has to meet the keyboard's upper one. If the keyboard were 300 high,
  // that would be at 844 - 300 = 544.
  const onKeyboard = 844 - keyboardHeight;
  await expect.poll(bottom).toBe(onKeyboard);
  await type('Bold ');
  await button('Text style').tap();
  await button('Bold').last().tap();
  await settled(page);
  // The same height is expected with the menu open as with the keyboard, so the toolbar doesn't
  // jump when one replaces the other.
  expect(await bottom()).toBe(onKeyboard);
  await button('Show keyboard').tap();
  await type('words');
  await expect.poll(bottom).toBe(onKeyboard);
  const weight = await page
    .getByText('words', { exact: true })
    .evaluate((text) => getComputedStyle(text).fontWeight);
  // Bold was chosen with nothing selected, so it has to last through the change back to the
  // keyboard and apply to the next words typed.
  expect(weight).toBe('600');

  await settled(page);
  // Here the keyboard goes away without the app's own button. The toolbar must notice that by
  // itself, and come back with the keyboard at the next tap on the text.
  await page.evaluate(() => window.hideSoftKeyboard());
  await toolbar().waitFor({ state: 'detached' });
  await article().getByText('words').tap();
  await expect.poll(bottom).toBe(onKeyboard);
});

test('a word is copied with the finger, and put in place of another', async () => {
  await type('hello');
  await press('Enter');
  await type('goodbye');
  const finger = await Finger.on(page);
  await finger.doubleTap(article().getByText('hello'));
  await button('Copy').tap();
  // The double tap selects the whole word, so pasting replaces "goodbye" and doesn't add to it.
  await finger.doubleTap(page.getByText('goodbye'));
  await button('Paste').tap();
  await expect.poll(() => article().innerText()).toBe('hello\nhello');
  // The white room below is for writing on, too.
  await finger.hold(page.locator('article + *'));
  await button('Paste').tap();
  await expect.poll(() => article().innerText()).toBe('hello\nhello\nhello');
});

test('an open page follows itself into the trash, back, and away for good', async () => {
  // The core knows the page by its id, which is taken from the page's address.
  const id = new URL(await addressOf(page, 'Untitled')).searchParams.get('id')!;
  await type('Still here');
  const moveToTrash = () => changeInCore(page, 'DeleteView', { items: [id] });
  await moveToTrash();
  await button('Restore page').waitFor();
  // A tap on a page in the trash must not start writing. The count of toolbars below would show it
  // if the tap had been kept until the page was restored.
  await article().tap();
  await button('Restore page').tap();
  await button('Restore page').waitFor({ state: 'detached' });
  expect(await toolbar().count(), 'nobody writes before it is back').toBe(0);
  await article().getByText('Still here').tap();
  await type('!');
  await moveToTrash();
  await button('Delete forever').tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).tap();
  await page.getByRole('tree').waitFor();
  // Left once: home is still there, and back would leave the app.
  await settled(page);
  expect(new URL(page.url()).pathname).toBe('/home');
  // With the page deleted for good, the tree holds just the one that was there from the start.
  expect(await page.getByRole('treeitem').allTextContents()).toEqual(['👋Getting started']);
});

test('a phone that loses power keeps the last letter', async () => {
  const link = await addressOf(page, 'Untitled');
  await type('Every lett');
  // The pause between the keys lets the last letter arrive apart from the first, so that it can't
  // merely be carried along by an earlier save.
  await page.keyboard.type('er', { delay: 80 });
  await settled(page);
  await phone.losePower();
  // From here on the page is taken from `phone` again, not from the variable set before the power
  // was lost.
  await phone.page.goto(link);
  await phone.page.getByRole('article').getByText('Every letter', { exact: true }).waitFor();
});

test('while the core is busy or refuses, writing goes on, and nothing is lost', async () => {
  await makeCoreBusy(page);
  await type('Busy');
  await article().getByText('Busy', { exact: true }).waitFor();
  // The wait begins before the page is asked to close, so the question can't be missed. Dismissing
  // it keeps the page open, which the rest of the test needs.
  const question = page.waitForEvent('dialog');
  await page.close({ runBeforeUnload: true });
  await (await question).dismiss();
  await letCoreGoOn(page);

  await refuse(page, 'ApplyAction');
  await type(' and refusing');
  // The core still refuses at this point, so trying again can't help yet. Writing must go on all
  // the same.
  await button('Try again').tap();
  await type(', but kind');
  await article().getByText('Busy and refusing, but kind').waitFor();
  // Without the name of a request, nothing is refused any more. The words held back until now must
  // be saved without another key being pressed.
  await refuse(page);
  await page.getByText('Not saved yet').waitFor({ state: 'detached' });
  await reload();
  await article().getByText('Busy and refusing, but kind').waitFor();
});

test('a page opens again whose blocks lie as deep in each other as they can', async () => {
  await page.evaluate(pasteBlocks, deepPage);
  // The length of `deepPage` is the goal both after pasting and after the reload, so a page cut
  // off at some depth would fail either time.
  await expect.poll(() => page.evaluate(endsInSight)).toBe(deepPage.length);
  await reload();
  await expect.poll(() => page.evaluate(endsInSight)).toBe(deepPage.length);
});
