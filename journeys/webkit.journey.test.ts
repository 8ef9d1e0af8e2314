/*
 * These tests run the built app in WebKit, where that is installed, against a host that all of
 * them share. Every test gets a browser of its own, which starts without an account. Taps go by
 * the visible name of a thing, while functions given to `evaluate` run inside the page: they see
 * nothing of this module, so what they need is passed as an argument. As most effects come a
 * moment later, results are mostly polled.
 */
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, inject, test } from 'vitest';
import { hasWebKit } from '../scripts/webkit.mjs';
import { deepPage, endsInSight } from './deep_page.ts';
import { fillRows, namedRows } from './fill_table.ts';
import { Host } from './host.ts';
import { pasteBlocks } from './paste_blocks.ts';
import { KeptFiles, takeFilesAway } from './webkit/kept_files.ts';
import { keys, openWebKit, type WebKit } from './webkit/webkit.ts';
import { wordsOf } from './words.ts';

describe.runIf(hasWebKit())('in WebKit', () => {
  let files: KeptFiles;
  let host: Host;
  let webkit: WebKit;
  beforeAll(async () => {
    files = await KeptFiles.open(inject('builtApp'));
    host = await Host.open(files.app);
  });
  afterAll(async () => {
    // If opening failed, one or both of these were never set. The question marks keep the cleanup
    // from hiding the first error with another.
    await host?.goOffline();
    await files?.close();
  });
  beforeEach(async () => {
    webkit = await openWebKit();
    await webkit.open(host.address);
    await webkit.tap('Start without an account');
    // Safari deletes what isn't visited for seven days, and the app says so.
    await webkit.tap('OK');
  });
  afterEach(() => webkit?.close());

  /** The texts of all elements that match. */
  const texts = (selector: string) =>
    webkit.evaluate(
      (selector) =>
        Array.from(document.querySelectorAll<HTMLElement>(selector), (found) => found.textContent),
      selector,
    );

  test('a text is written, and kept, also on the way to another site and back', async () => {
    await webkit.tap('New page');
    await webkit.find('Undo');
    await webkit.type('# Plan');
    await webkit.press(keys.enter);
    await webkit.type('Some words');
    await expect.poll(() => texts('article')).toEqual(['PlanSome words']);
    // Leaves the page right after the last letter, before it is stored.
    await webkit.open('data:text/html,Another site');
    await webkit.goBack();
    // Typing starts only when the tools for writing are there again. No tap sets the caret, so it
    // must be behind the last word by itself.
    await webkit.find('Undo');
    await webkit.type(', and more');
    await expect.poll(() => texts('article')).toEqual(['PlanSome words, and more']);
    await webkit.reload();
    await expect.poll(() => texts('article')).toEqual(['PlanSome words, and more']);
  });

  test('a table is filled by keys alone', async () => {
    await webkit.tap('Add a page inside');
    await webkit.tap('Grid');
    // `fillRows` works with any hand that can click, type and press. This one translates its key
    // names into those of the driver.
    const hand = {
      click: (name: string) => webkit.tap(name),
      type: (text: string) => webkit.type(text),
      press: (key: 'Tab' | 'Enter' | 'Escape') =>
        webkit.press({ Tab: keys.tab, Enter: keys.enter, Escape: keys.escape }[key]),
    };
    const rows = ['Tea', '紅茶', 'Milk'].map((name) => [name, 'Open', '7/12/2031']);
    await fillRows(hand, wordsOf('en'), rows);
    // The third value is expected as `true` and not as the date's own words.
    const shown = rows.map(([name, choice]) => [name, choice, true]);
    await expect.poll(() => webkit.evaluate(namedRows)).toEqual(shown);
  });

  test('a page without its files begins anew by itself, with every letter', async () => {
    await webkit.tap('New page');
    await webkit.find('Undo');
    await webkit.type('Every letter');
    // The mark sits on the document element and vanishes with it, so its absence proves that the
    // page was loaded anew.
    await webkit.evaluate(markPage);
    // The files are taken away while the page is in the background.
    await webkit.hide();
    await webkit.evaluate(takeFilesAway);
    await webkit.show();
    // Nobody taps anything here: a page that comes back to the front without its files reloads by
    // itself.
    await expect.poll(() => webkit.evaluate(isMarked)).toBe(false);
    await expect.poll(() => texts('article')).toEqual(['Every letter']);

    await webkit.tap('Back');
    await webkit.tap('New page');
    await webkit.find('Undo');
    await webkit.evaluate(markPage);
    // This time they are taken while somebody writes.
    await webkit.evaluate(takeFilesAway);
    await webkit.type('Each word');
    // In front of somebody who writes, the page waits for this tap before it starts anew, and
    // “Each word” must survive that too.
    await webkit.tap('Try again');
    await expect.poll(() => webkit.evaluate(isMarked)).toBe(false);
    await expect.poll(() => texts('article')).toEqual(['Each word']);
  });

  test('the caret stands where one writes, also in a line of two directions', async () => {
    await webkit.tap('New page');
    await webkit.find('Undo');
    // The line begins in Hebrew and so runs from right to left. Its last word ends at the left,
    // which is where the caret belongs after typing.
    await webkit.type('שלום Anna שלום');
    /** How far the caret is from the line's left end. */
    const away = () =>
      webkit.evaluate(() => {
        // A range measures the words themselves, while the box of the block would be as wide as
        // the whole line.
        const words = document.createRange();
        words.selectNodeContents(document.querySelector('article [dir]')!);
        const caret = document.querySelector('[class*="_caret_"]')!.getBoundingClientRect();
        return Math.abs(caret.left - words.getBoundingClientRect().left);
      });
    await expect.poll(away).toBeLessThan(4);
  });

  test('a page opens again whose blocks lie as deep in each other as they can', async () => {
    await webkit.tap('New page');
    await webkit.find('Undo');
    await webkit.evaluate(pasteBlocks, deepPage);
    // All ends of the pasted blocks must be visible, both now and after the page was read back
    // from the store.
    await expect.poll(() => webkit.evaluate(endsInSight)).toBe(deepPage.length);
    await webkit.reload();
    await expect.poll(() => webkit.evaluate(endsInSight)).toBe(deepPage.length);
  });

  test('each tap makes one thing', async () => {
    await webkit.tap('New page');
    await webkit.tap('Back');
    // The whole list is compared, so a tap that counted twice would show as a second “Untitled”.
    await expect.poll(() => texts('[role=treeitem]')).toEqual(['Untitled', '👋Getting started']);
    await webkit.tap('Add a page inside');
    await webkit.tap('Board');
    await webkit.tap('New card');
    await webkit.tap('Name');
    await webkit.type('Lamp');
    await webkit.tap('Close');
    await webkit.find('Lamp');
    expect(await texts('section[aria-label] li')).toEqual(['Lamp']);
  });

  test('undo and redo leave all fields with their own words', async () => {
    await webkit.tap('Add a page inside');
    await webkit.tap('Board');
    await webkit.tap('New card');
    await webkit.tap('Name');
    await webkit.type('Ann');
    await webkit.tap('New property');
    await webkit.tap('Numbers');
    await webkit.tap('Number format');
    await webkit.tap('Euro');
    await webkit.tap('Save');
    // All steps run in one go within the page, on the field that has the focus.
    const take = (...steps: ('undo' | 'redo')[]) =>
      webkit.evaluate((steps) => steps.map((step) => document.execCommand(step)), steps);
    const fields = () =>
      webkit.evaluate(() =>
        ['Name', 'Numbers'].map(
          (name) =>
            document.querySelector<HTMLInputElement>(`[aria-label="${name}"]:is(input, textarea)`)?.value,
        ),
      );
    // Two letters are typed and two steps undone. “Ann” must stay, though it was typed earlier in
    // the same document.
    await webkit.tap('Numbers');
    await webkit.type('45');
    await take('undo', 'undo');
    await expect.poll(fields).toEqual(['Ann', '']);
    await take('redo', 'redo');
    await expect.poll(fields).toEqual(['Ann', '45']);
    await webkit.tap('Name');
    // Leaving the field shows the number in its format. That change is made by the app and not by
    // typing, and must not confuse the undo that follows.
    await expect.poll(fields).toEqual(['Ann', '€45']);
    await webkit.tap('Numbers');
    await webkit.type('67');
    // “45” grows to “4567” and loses its last digit, which leaves “456”. Two steps back must reach
    // the empty field, and two forward “456” again.
    await webkit.press(keys.backspace);
    await take('undo', 'undo');
    await expect.poll(fields).toEqual(['Ann', '']);
    await take('redo', 'redo');
    await expect.poll(fields).toEqual(['Ann', '456']);
  });

  test('pictures are pasted and chosen, and kept', async () => {
    // The width as laid out shows that a picture was really loaded, and not just that there is an
    // element for it.
    const widths = () =>
      webkit.evaluate(() => Array.from(document.querySelectorAll('article img'), (img) => img.clientWidth));
    await webkit.tap('New page');
    await webkit.find('Undo');
    await webkit.evaluate(pastePictureOfAnotherProgram);
    await expect.poll(widths).toEqual([30]);
    await webkit.tap('Add');
    await webkit.tap('Image');
    await webkit.chooseFile('Choose an image', join(inject('builtApp'), 'icons/192.png'));
    // The chosen picture is 192 pixels wide and lands above the pasted one.
    await expect.poll(widths).toEqual([192, 30]);
    await webkit.reload();
    // A `blob:` address ends with the page that made it, so after the reload the pasted picture
    // can only come from what was stored.
    await expect.poll(widths).toEqual([192, 30]);
  });

  test('what is copied comes back as it was, also a picture in its frame', async () => {
    // Gives two counts: the buttons that fold something, and the pictures. `[1, 1]` is the block
    // “Attic” with its picture.
    const seen = () =>
      webkit.evaluate(() =>
        ['button[aria-expanded]', 'img'].map((what) => document.querySelectorAll(`article ${what}`).length),
      );
    await webkit.tap('New page');
    await webkit.find('Undo');
    await webkit.type('> Attic');
    await webkit.press(keys.enter);
    await webkit.evaluate(pastePictureOfAnotherProgram);
    await expect.poll(seen).toEqual([1, 1]);
    await webkit.press(keys.control, 'a');
    await webkit.press(keys.control, 'c');
    await webkit.tap('Back');
    await webkit.tap('New page');
    await webkit.find('Undo');
    await webkit.press(keys.control, 'v');
    await expect.poll(seen).toEqual([1, 1]);
    // Nothing is selected after pasting, yet the cut takes the picture and leaves the block around
    // it: `[1, 0]`.
    await webkit.press(keys.control, 'x');
    await expect.poll(seen).toEqual([1, 0]);
    await webkit.press(keys.control, 'v');
    await expect.poll(seen).toEqual([1, 1]);
  });

  test('the app opens without its server', async () => {
    // The app can open offline only once its service worker is active. The empty `then` drops the
    // registration, which could not be handed out of the page.
    await webkit.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
    await host.goOffline();
    try {
      await webkit.reload();
      await webkit.tap('Getting started');
      await expect.poll(() => texts('article')).not.toEqual([]);
    } finally {
      // The other tests use the same host, so it has to come back even when this one fails.
      await host.goOnline();
    }
  });

  test('a second tab takes the pages over, with the last letter', async () => {
    await webkit.tap('New page');
    await webkit.find('Undo');
    await webkit.type('Every letter');
    await webkit.openTab();
    await webkit.open(host.address);
    await webkit.tap('Open here');
    // The page has no name, so the list shows it by its first words. They must have arrived whole
    // for this tap to find it.
    await webkit.tap('Every letter');
    await expect.poll(() => texts('article')).toEqual(['Every letter']);
  });
});

/** Run in the page, to know it from the next one. */
const markPage = () => document.documentElement.setAttribute('data-marked', '');
/**
 * Used by tests further up, which works because they run only after the whole module has been
 * read.
 */
const isMarked = () => document.documentElement.hasAttribute('data-marked');

/** Runs in the page. Pastes words with a picture as Safari does: as a `blob:` address of the page itself. */
async function pastePictureOfAnotherProgram(): Promise<void> {
  // Only the width is set, as the tests recognise this picture by its 30 pixels.
  const canvas = document.createElement('canvas');
  canvas.width = 30;
  const picture = await new Promise<Blob | null>((drawn) => canvas.toBlob(drawn));
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/html', `A cup<img src="${URL.createObjectURL(picture!)}" alt="A cup">`);
  // An event made by a script pastes nothing by itself: the app's own listener must do it. The
  // event goes to the focused element and bubbles, so the caret has to be in the text first.
  document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
}
