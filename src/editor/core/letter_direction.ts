const rightToLeft = ['Arabic', 'Hebrew', 'Syriac', 'Thaana'];
const leftToRight = [
  ...['Armenian', 'Bengali', 'Bopomofo', 'Braille', 'Buhid', 'Canadian_Aboriginal', 'Cherokee', 'Cyrillic'],
  ...['Devanagari', 'Ethiopic', 'Georgian', 'Greek', 'Gujarati', 'Gurmukhi', 'Han', 'Hangul', 'Hanunoo'],
  ...['Hiragana', 'Kannada', 'Katakana', 'Khmer', 'Lao', 'Latin', 'Limbu', 'Malayalam'],
  ...['Mongolian', 'Myanmar', 'Ogham', 'Oriya', 'Runic', 'Sinhala', 'Tagalog', 'Tagbanwa', 'Tamil', 'Telugu'],
  ...['Thai', 'Tibetan', 'Yi'],
];
const anyOf = (scripts: readonly string[]) => scripts.map((script) => `\\p{Script=${script}}`).join('');
const firstLetter = new RegExp(`(?!\\p{Nd})(?:([${anyOf(rightToLeft)}])|[${anyOf(leftToRight)}])`, 'u');

/** The direction of the first letter; null in a text without any: digits stand in texts of both directions. */
export function detectTextDirection(text: string): 'ltr' | 'rtl' | null {
  const found = firstLetter.exec(text);
  return found && (found[1] ? 'rtl' : 'ltr');
}

/** Whether these are numbers alone, such as a price or a phone number. They are read from left to right wherever they stand. */
export const isNumber = (text: string): boolean => /\p{Nd}/u.test(text) && detectTextDirection(text) === null;
