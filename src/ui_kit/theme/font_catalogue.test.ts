/*
 * Checks the font search, and that the style sources name files for every family in the catalogue.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { findFonts, fontCatalogue } from './font_catalogue.ts';

test('a font is found by any part of its name, however it is written', () => {
  expect(findFonts('')).toEqual(fontCatalogue);
  expect(findFonts('open sans')).toEqual(['Open Sans']);
  expect(findFonts('bee zee')).toEqual(['ABeeZee']);
  expect(findFonts('SANS')).toEqual(expect.arrayContaining(['Albert Sans', 'Open Sans']));
  expect(findFonts('Comic')).toEqual([]);
});

test('each font that can be chosen comes with the app', () => {
  const read = (name: string) => readFileSync(new URL(name, import.meta.url), 'utf8');
  const files = read('chosen_fonts.ts') + read('fonts.css');
  // The slashes on both sides keep `/noto-sans/` from being satisfied by `/noto-sans-thai/`.
  for (const family of fontCatalogue)
    expect(files).toContain(`/${family.toLowerCase().replaceAll(' ', '-')}/`);
});
