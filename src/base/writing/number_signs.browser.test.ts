/*
 * Checks that Basque numbers get a point between thousands and a comma before decimals, unlike
 * British ones.
 */
import { expect, test } from 'vitest';
import { numberSigns } from './number_signs.ts';

test('Basque has its signs also in a browser that doesn’t know the language', () => {
  expect(numberSigns('eu-ES')).toEqual({ thousands: '.', decimals: ',' });
  expect(numberSigns('en-GB')).toEqual({ thousands: ',', decimals: '.' });
});
