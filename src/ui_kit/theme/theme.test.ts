/*
 * Checks themes from the colour text up to the style sheets. A scheme goes to JSON and back,
 * `documents` then serves such JSON from memory to the loading tests, and the roles of the
 * built-in themes are measured for contrast. `logged` is shared by all tests: it keeps warnings
 * off the console and lets the loading test count them. The last test reads the real CSS files
 * from disk.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { cssColor, readHexColor, writeHexColor } from '~/base/color_text.ts';
import { builtInAppThemes, defaultTheme } from './built_in_themes.ts';
import { contrast, mix } from './color_mixing.ts';
import { colorSchemeFromJson, colorSchemeKeys, colorSchemeToJson } from './color_scheme.ts';
import { allAppThemes, loadAppTheme } from './load_app_theme.ts';
import { nuvexTints, tintId, tintName, tintOfId } from './nuvex_tint.ts';
import { loadThemePlugin, type ThemeFiles } from './theme_plugins.ts';
import { themeRoles } from './theme_roles.ts';

const logged = vi.spyOn(console, 'warn');
// The reset also drops the silent return value, so it is set again. `void` keeps the mock from
// being returned: Vitest would take a returned function for a cleanup and call it after the test.
beforeEach(() => void logged.mockReset().mockReturnValue());

// Colours are unsigned 32-bit numbers: -1 comes out with all bits set, and 0x1ffffffff loses the
// bit above the 32nd. Text that can't be read gives 0 instead of an error, and so does the CSS
// form with "#".
test.each([
  ['0xffe0f8ff', 0xffe0f8ff],
  ['0XFFE0F8FF', 0xffe0f8ff],
  ['4294967295', 0xffffffff],
  ['-1', 0xffffffff],
  ['0x1ffffffff', 0xffffffff],
  ['0xnothing', 0],
  ['', 0],
  ['#ffffff', 0],
])('the colour text %j reads as %i', (text, color) => {
  expect(readHexColor(text)).toBe(color);
});

test('a scheme survives being written and read', () => {
  const json = colorSchemeToJson(defaultTheme.darkTheme);
  // The lists are compared in order, so the written JSON has to keep the order of
  // `colorSchemeKeys`.
  expect(Object.keys(json)).toEqual(colorSchemeKeys);
  expect(json.tint1).toBe('0x4d9327ff');
  // An alpha of zero still takes its two digits. Without them the text would be 0xff0000, which
  // has lost its place for alpha.
  expect(writeHexColor(0x00ff0000)).toBe('0x00ff0000');
  expect(colorSchemeFromJson(json)).toEqual(defaultTheme.darkTheme);
  expect(() => colorSchemeFromJson({ ...json, green: undefined })).toThrow('"green"');
});

/**
 * One valid scheme serves as light and dark file alike, as the loading tests tell themes apart by
 * name only.
 */
const scheme = JSON.stringify(colorSchemeToJson(defaultTheme.lightTheme));

/** Documents that hold these files, by their path below the documents folder. */
function documents(files: Record<string, string>): ThemeFiles {
  return {
    applicationDocumentsFolder: vi.fn(async () => '/documents'),
    list: async (folder) => {
      // Paths become their parts below the asked folder: for "/documents",
      // "half.nuvex_plugin/light.json" gives ["half.nuvex_plugin", "light.json"].
      const below = Object.keys(files)
        .map((path) => `/documents/${path}`)
        .filter((path) => path.startsWith(`${folder}/`))
        .map((path) => path.slice(folder.length + 1).split('/'));
      // The map folds the files of one folder into a single entry, in the order of first
      // appearance. A name with further parts behind it is a folder; "notes.txt" has none and is a
      // file.
      const names = new Map(below.map(([name, ...rest]) => [name!, rest.length > 0]));
      return [...names].map(([name, isFolder]) => ({ path: `${folder}/${name}`, isFolder }));
    },
    readText: async (path) => files[path.slice('/documents/'.length)]!,
  };
}

test('a broken theme is left out, and all others load', async () => {
  const files = documents({
    'broken.nuvex_plugin/light.json': '{"surface": "0xff000000"}',
    'broken.nuvex_plugin/dark.json': scheme,
    'half.nuvex_plugin/light.json': scheme,
    'ocean.beta.nuvex_plugin/my.light.json': scheme,
    'ocean.beta.nuvex_plugin/my.dark.json': scheme,
    'Lavender.nuvex_plugin/light.json': scheme,
    'Lavender.nuvex_plugin/dark.json': scheme,
    'notes.txt': 'not a folder',
  });
  const names = (await allAppThemes(files)).map(({ themeName }) => themeName);
  // Built-in themes come first, then the added ones in folder order. "ocean.beta.nuvex_plugin" is
  // cut at its first dot, and an added theme may share the name of a built-in one.
  expect(names).toEqual(['Default', 'Dandelion', 'Lemonade', 'Lavender', 'ocean', 'Lavender']);
  // One warning each for "broken" and "half". "notes.txt" is filtered out before loading and
  // causes none.
  expect(logged).toHaveBeenCalledTimes(2);
  expect(await loadAppTheme('ocean', files)).toMatchObject({ builtIn: false, themeName: 'ocean' });
  // Where two themes share a name, the built-in one wins.
  expect(await loadAppTheme('Lavender', files)).toBe(builtInAppThemes[3]);
  expect(await loadAppTheme('broken', files)).toBe(defaultTheme);

  // Called directly, since `pluginAppThemes` would catch these errors and only log them.
  const load = (name: string) => loadThemePlugin(files, { path: `/documents/${name}`, isFolder: true });
  await expect(load('broken.nuvex_plugin')).rejects.toThrow('The light theme json file is not valid.');
  await expect(load('half.nuvex_plugin')).rejects.toThrow(
    'plugin type from source `/documents/half.nuvex_plugin`.',
  );
  await expect(load('notes')).rejects.toThrow('must have the extension');
});

test('the default theme needs no files, and files that fail give the default theme', async () => {
  const files = documents({});
  await loadAppTheme('', files);
  expect(files.applicationDocumentsFolder).not.toHaveBeenCalled();
  files.applicationDocumentsFolder = () => Promise.reject(new Error('no such folder'));
  expect(await loadAppTheme('ocean', files)).toBe(defaultTheme);
});

test('texts can be read on their grounds in every theme', () => {
  const pairs = [
    ['text-strong', 'page', 7],
    ['text', 'raised', 4.5],
    ['text-2', 'page', 4.5],
    ['accent-text', 'page', 4.5],
    ['accent-icon', 'page', 3],
    ['on-accent-fill', 'accent-fill', 4.5],
    ['danger', 'page', 4.5],
  ] as const;
  for (const theme of builtInAppThemes) {
    for (const mode of ['light', 'dark'] as const) {
      const roles = themeRoles(theme, mode);
      // Works for roles written as "#" and hex digits only. An rgba(...) value, such as the dark
      // "danger-soft", would give NaN, so `pairs` must not name one.
      const color = (role: keyof typeof roles) => Number.parseInt(roles[role].slice(1), 16);
      for (const [ink, ground, least] of pairs) {
        const found = contrast(color(ink), color(ground));
        expect(found, `${theme.themeName} ${mode}: ${ink} on ${ground}`).toBeGreaterThanOrEqual(least);
      }
      for (const tint of nuvexTints) {
        const own = theme[`${mode}Theme`][tint];
        // Tints let the page shine through, so the text is measured on what the eye sees. An alpha
        // of 0x4d is 77 / 255, about 0.3 of the tint over 0.7 of the page.
        const ground = mix(color('page'), own, (own >>> 24) / 255);
        const found = contrast(color('on-tint'), ground);
        expect(found, `${theme.themeName} ${mode}: text on ${tint}`).toBeGreaterThanOrEqual(4.5);
      }
    }
  }
});

test('a tint is stored by its id and drawn as its variable', () => {
  expect(tintId('tint5')).toBe('velquist_them_color_tint5');
  expect(nuvexTints.map((tint) => tintOfId(tintId(tint)))).toEqual(nuvexTints);
  expect(tintOfId('0xff000000')).toBeUndefined();
  // `tintName` cuts the first letter, so "tint9" looks up "editor.lightLightTint9".
  expect(tintName('tint9')).toBe('Blue');
  expect(cssColor(0x4d9327ff)).toBe('#9327ff4d');
});

test('where the system has a few colours of its own, words on a filled ground have the one that belongs there', () => {
  const source = join(import.meta.dirname, '../..');
  // The pattern takes a selector with its innermost block, so a rule inside a media query is found
  // on its own.
  const filled = readdirSync(source, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.css'))
    .flatMap((file) => readFileSync(join(source, file), 'utf8').match(/[^{}]+\{[^{}]*\}/g) ?? [])
    .filter((rule) => rule.includes('color: var(--on-accent-fill)'));
  // Without this, a renamed variable would leave the list empty and the loop below would pass
  // unseen.
  expect(filled.length).toBeGreaterThan(0);
  // A browser would lay a light plate under light words.
  for (const rule of filled) expect(rule).toContain('forced-color-adjust: none');
});
