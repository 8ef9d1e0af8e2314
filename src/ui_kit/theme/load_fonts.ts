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
