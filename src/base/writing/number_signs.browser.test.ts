import { expect, test } from 'vitest';
import { digitsOf, numberSigns, typedDigits } from './number_signs.ts';

test('Basque has its signs also in a browser that doesn’t know the language', () => {
  expect(numberSigns('eu-ES')).toEqual({ thousands: '.', decimals: ',' });
  expect(numberSigns('en-GB')).toEqual({ thousands: ',', decimals: '.' });
});

test.each([
  ['en', '-$1,250.50', '-1250.50', '-1250.50'],
  ['de-DE', '€1.250,5', '1250.5', '1250,5'],
  ['de-CH', 'Fr1’250', '1250', '1250'],
  ['fr-FR', '1250,125%', '1250.125', '1250,125'],
  ['en', 'ر.س3', '3', '3'],
])('in %s "%s" has the digits %s', (locale, shown, digits, typed) => {
  expect(digitsOf(shown, locale)).toBe(digits);
  expect(typedDigits(digits, locale)).toBe(typed);
});
