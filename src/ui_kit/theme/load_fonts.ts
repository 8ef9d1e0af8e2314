import { fontFamilies, loadChosenFonts } from './font_style.ts';

/** The longest that anybody waits for a font. */
const patience = 3000;

/** Brings the font of the app's own words, so that none of them is first drawn in another one. */
export async function loadFonts(family = 'Poppins'): Promise<void> {
  await Promise.race([load(family), new Promise((resolve) => setTimeout(resolve, patience))]);
}

async function load(family: string): Promise<void> {
  if (family !== 'Poppins') await loadChosenFonts();
  const families = fontFamilies(family, 'Poppins');
  const fonts = [400, 500, 600].map((weight) => document.fonts.load(`${weight} 1em ${families}`));
  await Promise.allSettled(fonts);
}

/** Only people's own words are ever bold. */
export const loadBoldFont = (): Promise<unknown> => document.fonts.load('700 1em Poppins');

/**
 * Brings a font that somebody has chosen. False when it can't be had; each try begins afresh. One that only takes long
 * counts as there: it comes.
 */
export async function bringFont(family: string): Promise<boolean> {
  if (family === 'Poppins') return true;
  await loadChosenFonts();
  forgetFailure(family);
  const names = [`${family} Variable`, family];
  const loading = document.fonts.load(`1em ${names.map((name) => JSON.stringify(name)).join()}`).then(
    (faces) => faces.length > 0,
    () => false,
  );
  return Promise.race([loading, new Promise<true>((resolve) => setTimeout(resolve, patience, true))]);
}

/** A font that couldn't be loaded once is never asked for again, unless its rules are new ones. */
function forgetFailure(family: string): void {
  const isOfFamily = (name: string) => [family, `${family} Variable`].includes(name.replaceAll(/["']/g, ''));
  if (![...document.fonts].some((face) => face.status === 'error' && isOfFamily(face.family))) return;
  for (const sheet of document.styleSheets) {
    for (const [index, rule] of [...sheet.cssRules].entries()) {
      if (!(rule instanceof CSSFontFaceRule) || !isOfFamily(rule.style.getPropertyValue('font-family')))
        continue;
      sheet.deleteRule(index);
      sheet.insertRule(rule.cssText, index);
    }
  }
}
