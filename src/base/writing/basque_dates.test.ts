/*
 * Holds the handwritten Basque dates against those that the running platform's `Intl` has for
 * "eu".
 */
import { expect, test } from 'vitest';
import { BasqueDateFormat } from './basque_dates.ts';

test.for<Intl.DateTimeFormatOptions>([
  { dateStyle: 'full' },
  { dateStyle: 'long' },
  { year: 'numeric', month: 'long' },
  { weekday: 'long' },
  { weekday: 'short' },
  { year: 'numeric', month: 'numeric', day: 'numeric' },
])('Basque dates are those of a browser that knows them: %o', (options) => {
  const [ours, theirs] = [new BasqueDateFormat(options), new Intl.DateTimeFormat('eu', options)];
  for (let month = 0; month < 12; month++) {
    // Runs from 1 January to 12 December, so each month's name is compared once.
    const day = new Date(2026, month, month + 1);
    expect(ours.format(day)).toBe(theirs.format(day));
  }
});
