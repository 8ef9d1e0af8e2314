/*
 * Checks that withText puts a text where the alphabet has it, at the top or inside a group, and
 * refuses to turn a text into a group or the reverse.
 */
import { expect, test } from 'vitest';
import { withText } from './add_texts.mjs';

const texts = { button: { add: 'Add', undo: 'Undo' }, title: 'Pages' };

test.each([
  ['button.pin', '{"button":{"add":"Add","pin":"!","undo":"Undo"},"title":"Pages"}'],
  ['button.undo', '{"button":{"add":"Add","undo":"!"},"title":"Pages"}'],
  ['tabs.home', '{"button":{"add":"Add","undo":"Undo"},"tabs":{"home":"!"},"title":"Pages"}'],
])('%s gets its place, and all others keep theirs', (name, after) => {
  // Compared as JSON, because toEqual would ignore the order of the names.
  expect(JSON.stringify(withText(texts, name.split('.'), '!'))).toBe(after);
});

test('no text takes the place of a group, and no group that of a text', () => {
  expect(() => withText(texts, ['button'], '!')).toThrow('"button" is a group already.');
  expect(() => withText(texts, ['title', 'long'], '!')).toThrow('"title" is a text already.');
});
