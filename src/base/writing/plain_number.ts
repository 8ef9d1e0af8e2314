import { numberSigns } from './number_signs.ts';

/**
 * "-$1,234.50" and "15%" as "-1234.50" and "15". So a shown number is mended: with a digit more or less, the sign between
 * its thousands would be taken for that before the decimals. What is no number stays as it is.
 */
export function plainNumber(shown: string, locale: string): string {
  const [, minus, number = ''] = /^(-?)\D*(\d.*?)%?$/.exec(shown) ?? [];
  const digits = number.replaceAll(numberSigns(locale).thousands, '');
  return /^\d+(\D\d+)?$/.test(digits) ? `${minus}${digits}` : shown;
}
