/*
 * Runs the real emoji lists through loading, skin tones and search. The loader asks for the
 * current locale at each call, so the last test loads again after each change of language, and it
 * ends in English.
 */
import { expect, test } from 'vitest';
import { setLocale } from '../translations/index.ts';
import { emojiForId, loadEmojis, randomEmoji, searchEmojis } from './emoji_data.ts';

const wave = '1F44B';
const couple = '1F46B';

test('an emoji has the chosen skin tone, or its own where it has no tones', async () => {
  const data = await loadEmojis();
  expect(emojiForId(data, wave)).toBe('👋');
  expect(emojiForId(data, wave, 'dark')).toBe('👋🏿');
  expect(emojiForId(data, couple, 'medium')).toBe('👫🏽');
  // It has a single variant, so the index 5 of "dark" finds nothing and the first text is taken.
  expect(emojiForId(data, '2615', 'dark')).toBe('☕️');
  expect(() => emojiForId(data, 'none')).toThrow('Emoji not found');
});

test('a search finds emojis by the beginnings of their words', async () => {
  const data = await loadEmojis();
  const found = (text: string) => searchEmojis(data, text).flatMap(({ emojiIds }) => emojiIds);
  expect(found('Wav han')).toContain(wave);
  // Each typed word must fit, so "zebra" empties the result although "wav" fits alone.
  expect(found('wav zebra')).toEqual([]);
  // Blanks hold no word, and the very same array comes back, not a copy.
  expect(searchEmojis(data, ' ')).toBe(data.categories);
  expect(data.emojis.has(randomEmoji(data))).toBe(true);
});

test('emojis are named and found in the language that is spoken, and still in English', async () => {
  const found = async (text: string) =>
    searchEmojis(await loadEmojis(), text).flatMap((each) => each.emojiIds);
  await setLocale('de-DE');
  expect((await loadEmojis()).emojis.get(wave)!.name).toBe('winkende Hand');
  // Smileys, people, nature, food: the group without a category is left out before counting.
  expect((await loadEmojis()).categories[3]!.name).toBe('Essen & Trinken');
  expect(await found('winkende')).toContain(wave);
  expect(await found('waving')).toContain(wave);
  await setLocale('ja-JP');
  // Japanese is matched anywhere within a word, not just at its beginning.
  expect(await found('振る')).toContain(wave);
  await setLocale('fa');
  expect(await found('waving')).toContain(wave);
  await setLocale('en');
  expect(await found('winkende')).toEqual([]);
});
