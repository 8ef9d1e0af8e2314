/*
 * Fills a table of 20 rows without a pause between the keys, and checks that no cell is lost or
 * mixed up. `fill` does the whole journey for one language, from signing in to comparing the rows,
 * and leaves to its caller how text is typed. That way the same steps serve Firefox and the
 * phone's browser, where text beyond ASCII goes through an input method.
 */
import type { Page } from 'playwright-core';
import { describe, expect, inject, test } from 'vitest';
import { findFirefox } from '../scripts/firefox.mjs';
import { addColumns, fillRows, namedRows } from './fill_table.ts';
import { openFirefox } from './firefox.ts';
import { longestStep, Phone, wideWindow } from './phone.ts';
import { wordsOf } from './words.ts';

/** What is typed in a row: a name, a choice, a date, a number and a tick. */
const languages = {
  'en-US': ['Tea', 'Open', '7/12/2031', '12.50', 'yes'],
  'de-DE': ['Tee', 'Offen', '12.7.2031', '12,50', 'ja'],
  'ja-JP': ['紅茶', '未', '2031/7/12', '12.50', 'はい'],
} as const;
type Locale = keyof typeof languages;

/** High enough for 20 rows: only those in sight are drawn. */
const viewport = { width: 1280, height: 1500 };

async function fill(page: Page, locale: Locale, type: (text: string) => Promise<void>): Promise<void> {
  // The browser runs as en-US, but the app's words are asked for under "en".
  const words = wordsOf(locale === 'en-US' ? 'en' : locale);
  const click = (name: string) => {
    const named = { name, exact: true };
    // A choice may be a button or a radio button. When several have the name, the last in the
    // document is taken.
    return page.getByRole('button', named).or(page.getByRole('radio', named)).last().click();
  };
  const hand = { click, type, press: (key: string) => page.keyboard.press(key) };
  await page.goto(inject('address'));
  await click(words.app.signIn.loginStartWithAnonymous);
  await click(words.app.pageTree.addInside);
  await click(words.app.grid.menuName);
  await addColumns(hand, words);
  const [name, choice, date, number, tick] = languages[locale];
  // The numbers, as in "Tee 1" to "Tee 20", make each row unlike the others, so a swapped or
  // doubled one is noticed.
  const names = Array.from({ length: 20 }, (_, row) => `${name} ${row + 1}`);
  await fillRows(
    hand,
    words,
    names.map((name) => [name, choice, date, number, tick]),
  );
  // `namedRows` gives `true` for a date and for a set tick, so a German row reads "Tee 1",
  // "Offen", true, "12,50", true. The empty row that the last Enter begins has no name and is left
  // out.
  await expect
    .poll(() => page.evaluate(namedRows))
    .toEqual(names.map((name) => [name, choice, true, number, true]));
}

test.each(Object.keys(languages) as Locale[])(
  'a table is filled by keys alone, and as fast as they come, in the language %s',
  async (locale) => {
    const phone = await Phone.unpack({ ...wideWindow, viewport, locale });
    const { page, context } = phone;
    const line = await context.newCDPSession(page);
    await fill(page, locale, async (text) => {
      // Text from space to tilde can be typed key by key. "紅茶 1" has other characters and takes
      // the way below.
      if (/^[ -~]+$/.test(text)) return page.keyboard.type(text);
      // As an input method does: the sounds first, then the word.
      for (const part of ['ｋ', 'か', text]) {
        // Start and end are equal, so nothing is selected and the cursor stands behind the last
        // character, at 1 for "か".
        const [selectionStart, selectionEnd] = [part.length, part.length];
        await line.send('Input.imeSetComposition', { text: part, selectionStart, selectionEnd });
      }
      await line.send('Input.insertText', { text });
    });
    await phone.throwAway();
  },
);

describe.runIf(findFirefox())('in Firefox', () => {
  test('a table is filled by keys alone, and as fast as they come', async () => {
    // With a mouse, which the machine may not have.
    const mouse = 6;
    const firefox = await openFirefox({
      'ui.primaryPointerCapabilities': mouse,
      'ui.allPointerCapabilities': mouse,
    });
    const page = await firefox.newPage({ viewport, locale: 'de-DE' });
    page.setDefaultTimeout(longestStep);
    await fill(page, 'de-DE', (text) => page.keyboard.type(text));
    await firefox.close();
  });
});
