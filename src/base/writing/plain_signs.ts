import { plainDigits } from './plain_digits.ts';

/** Invisible marks of direction, which Arabic dates and numbers contain. */
export const unseenSigns = /[\u200e\u200f\u061c]/g;

/** Chinese and Japanese keyboards write "￥", "，" and "：" as wide as their letters. */
const wide = /[\uff01-\uff5e\uffe0-\uffe6]/g;

/**
 * A date or time with plain digits, as an English keyboard writes it, and without the signs that nobody sees. Whoever looks
 * for one begins with this.
 */
export const plainSigns = (text: string): string =>
  plainDigits(text.replace(unseenSigns, ''))
    .replace(wide, (sign) => sign.normalize('NFKC'))
    .trim();

/** The same for a number, as an English keyboard writes it: others have points and a minus of their own, too. */
export function plainNumberSigns(text: string, locale: string): string {
  // Persian keyboards have a slash where the sign before decimals would be.
  const number = /^fa\b/.test(locale) ? text.replace(/(?<=[۰-۹])\/(?=[۰-۹])/, '٫') : text;
  return plainSigns(number)
    .replace(/[−،]/g, (sign) => (sign === '−' ? '-' : ','))
    .replace(blanks, ' ');
}

/** Tabs and line breaks aren't among them: they lie between numbers. */
const blanks = /[^\S\t\n\v\f\r\u2028\u2029]/g;

/** "20,-" and, in Switzerland, "5.-" are prices without cents. */
export const noCents = /(?<=\d)([.,])\s?[-–—]{1,2}(?=\D*$)/;
