/** Accents, and the points of Hebrew and Arabic. */
const marks = /[\u0300-\u036f\u0591-\u05c7\u064b-\u065f\u0670]/g;
/** Invisible characters: soft hyphens, marks of direction, joiners. */
const unseen = /\p{Default_Ignorable_Code_Point}/gu;
const joined: Readonly<Record<string, string>> = {
  ß: 'ss',
  æ: 'ae',
  œ: 'oe',
  ø: 'o',
  ł: 'l',
  đ: 'd',
  ı: 'i',
  '’': "'",
  ى: 'ي',
  ی: 'ي',
  ة: 'ه',
  ک: 'ك',
};

/** The letters as one types them in a hurry: small, without accents, and one for those that people mix up. */
export const plainLetters = (text: string): string =>
  text
    .normalize('NFKD')
    .replace(unseen, '')
    .replace(marks, '')
    .toLowerCase()
    .replace(marks, '')
    .replace(/[ßæœøłđı’ىیةک]/g, (letter) => joined[letter]!);

interface Where {
  /** For a long list of short names: a word is found by its first letters only. */
  readonly atBeginnings?: boolean;
}

/**
 * How all lists are searched. Answers with a test for a name: whether it has all the words that somebody looks for, in any
 * order, half typed, and without their accents.
 */
export function findWords(wanted: string, { atBeginnings = false }: Where = {}): (name: string) => boolean {
  const start = atBeginnings ? ' ' : '';
  const words = plainLetters(wanted).split(/\s+/).filter(Boolean);
  return (name) => {
    const letters = start + plainLetters(name);
    return words.every((word) => letters.includes(start + word));
  };
}
