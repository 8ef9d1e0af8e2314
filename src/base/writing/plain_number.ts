import { numberSigns } from './number_signs.ts';

/**
 * A shown number as plain text to edit: "-1234.50" for "-$1,234.50", "15" for "15%". With its thousands separated,
 * "1,234" would be read as a decimal number once a digit is added or removed. What is no number stays as it is.
 */
export function plainNumber(shown: string, locale: string): string {
  const [, minus, number = ''] = /^(-?)\D*(\d.*?)%?$/.exec(shown) ?? [];
  const digits = number.replaceAll(numberSigns(locale).thousands, '');
  return /^\d+(\D\d+)?$/.test(digits) ? `${minus}${digits}` : shown;
}
