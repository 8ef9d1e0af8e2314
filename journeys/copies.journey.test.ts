/*
 * Copies blocks between pages and from a web page, and reads the outcome from the accessibility
 * tree, from an exported file and in print. Both tests paste into the middle of the sentence that
 * `beginSentence` writes, so they also see how it is split. The snapshot it returns is what the
 * page must be again after an undo.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

const address = inject('address');
let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneAtHome();
  page = phone.page;
  await page.goto(address);
  await newPage();
});
afterEach(() => phone.throwAway());

const button = (name: string) => page.getByRole('button', { name, exact: true });
const press = async (...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};
/** What a person hears who can't see the page. */
const content = () => page.getByRole('article').ariaSnapshot();

/**
 * The tests type right after this, so it returns once the toolbar is there.
 */
async function newPage(): Promise<void> {
  await button('New page').tap();
  await page.getByRole('toolbar').waitFor();
}

/** Writes a sentence and puts the caret in its middle. */
async function beginSentence(): Promise<string> {
  await page.keyboard.type('Wait, pour.');
  // One ArrowLeft for each of the six characters of ' pour.' leaves the caret right behind the
  // comma.
  await press(...' pour.'.split('').map(() => 'ArrowLeft'));
  return content();
}

test('blocks come whole from page to page, and as a file', async () => {
  // The star and the space turn the line into a list item, and Tab puts the next item inside it.
  await page.keyboard.type('* Pots');
  await press('Enter', 'Tab');
  await page.keyboard.type('blue');
  // Three times Enter leads out of both levels of the list, so that the divider below stands
  // outside it.
  await press('Enter', 'Enter', 'Enter');
  // The three dashes become a divider, and 'See ' goes on in the block after it.
  await page.keyboard.type('---See ');
  await press('Control+b');
  await page.keyboard.type('the well');

  await press('Control+a', 'Control+c');
  await button('Back').tap();
  await newPage();
  const sentence = await beginSentence();
  await press('Control+v');
  await expect.poll(content).toContain('the well');
  // A single undo has to take back the whole paste, with the sentence joined again. The redo below
  // brings the blocks back for the export.
  await press('Control+z');
  await expect.poll(content).toBe(sentence);
  await press('Control+Shift+z');

  await settled(page);
  await button('More').tap();
  const [download] = await Promise.all([page.waitForEvent('download'), button('Export as Markdown').tap()]);
  // The file is named after the first line, which the paste has cut down to 'Wait,'.
  expect(download.suggestedFilename()).toBe('Wait,.md');
  // The rest of the sentence follows directly on the last pasted block: 'See **the well** pour.'
  expect(await readFile(await download.path(), 'utf8')).toBe(
    'Wait,\n\n* Pots\n    * blue\n\n---\n\nSee **the well** pour.\n',
  );

  // On paper there is the text alone.
  await page.emulateMedia({ media: 'print' });
  await button('Back').waitFor({ state: 'hidden' });
  await page.getByRole('article').getByText('the well').waitFor();
});

test('what is copied from a web page keeps its form', async () => {
  const web = await page.context().newPage();
  await web.setContent(`<style>body { color: #222; font: 16px serif } li { color: #333 }</style>
    <h2>Tea</h2><p>Boil <b>fresh <i>water</i></b>, as <a href="https://example.com/tea">they</a> say.</p>
    <ul><li>green<ul><li>three minutes</li></ul></li><li>black</li></ul>
    <table><tr><th>Leaf</th><th>Grams</th></tr><tr><td>Assam</td><td>3</td></tr></table>`);
  // Copied with real keys, so that the browser itself puts the page on the clipboard, with its
  // form.
  await web.keyboard.press('Control+a');
  await web.keyboard.press('Control+c');
  await web.close();
  // The other page was in front, and this one needs the focus back to be typed in and pasted into.
  await page.bringToFront();
  const sentence = await beginSentence();
  await press('Control+v');
  await expect.poll(content).toContain('Assam');
  // Drops the lines of buttons and dividers, so that the comparison is about the content. The
  // pattern begins with a line break, so the line of the article itself stays.
  const blocks = (await content()).replace(/\n *- (button|separator) .*/g, '');
  // The paste ends with a table, which can't take in the rest of the sentence, so 'pour.' gets a
  // block of its own.
  expect(blocks).toBe(`- article "Untitled":
  - text: Wait,
  - heading "Tea" [level=2]
  - text: Boil fresh water, as they say.
  - list:
    - listitem:
      - img "•"
      - text: green
      - list:
        - listitem:
          - img "•"
          - text: three minutes
    - listitem:
      - img "•"
      - text: black
  - table "Table":
    - rowgroup:
      - row "Leaf Grams":
        - cell "Leaf"
        - cell "Grams"
      - row "Assam 3":
        - cell "Assam"
        - cell "3"
  - text: pour.`);
  await press('Control+z');
  await expect.poll(content).toBe(sentence);

  // The keys for this belong to the browser's window, which isn't there.
  const line = await page.context().newCDPSession(page);
  // In the DevTools protocol modifiers are added up: 2 for Control and 8 for Shift make 10.
  const key = { key: 'v', code: 'KeyV', modifiers: 10, windowsVirtualKeyCode: 86 };
  await line.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...key, commands: ['pasteAndMatchStyle'] });
  await line.send('Input.dispatchKeyEvent', { type: 'keyUp', ...key });
  await expect.poll(content).toContain('Assam');
  // The words have come without their form, so no heading may be among them.
  expect(await content(), 'the words alone').not.toContain('heading');
});
