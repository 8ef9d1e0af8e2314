import { findWords } from '~/base/find_words.ts';

/**
 * The fonts that people can choose. All come with the app, so that no other server learns who reads; the files
 * of a new one are named in chosen_fonts.ts.
 */
export const fontCatalogue = [
  'ABeeZee',
  'ADLaM Display',
  'Abel',
  'Albert Sans',
  'Atkinson Hyperlegible',
  'Baloo 2',
  'Bitter',
  'Cairo',
  'Caveat',
  'Comfortaa',
  'Crimson Pro',
  'DM Sans',
  'Dancing Script',
  'EB Garamond',
  'Fira Code',
  'Inter',
  'JetBrains Mono',
  'Lato',
  'Lora',
  'Manrope',
  'Merriweather',
  'Montserrat',
  'Noto Naskh Arabic',
  'Noto Sans',
  'Noto Sans Devanagari',
  'Noto Sans Thai',
  'Noto Serif',
  'Nunito',
  'Open Sans',
  'Playfair Display',
  'Poppins',
  'Quicksand',
  'Raleway',
  'Roboto',
  'Roboto Mono',
  'Rubik',
  'Source Sans 3',
  'Source Serif 4',
  'Vazirmatn',
  'Work Sans',
] as const;

/** Those whose name has the words, wherever it has blanks. */
export function findFonts(words: string): readonly string[] {
  const isFound = findWords(words);
  return fontCatalogue.filter((family) => isFound(`${family} ${family.replaceAll(' ', '')}`));
}
