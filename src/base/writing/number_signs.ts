/** What stands in a number besides its digits: 1,234.50 in English, 1.234,50 in German, 1’234.50 in Swiss German. */
export interface NumberSigns {
  readonly thousands: string;
  readonly decimals: string;
}

const known = new Map<string, NumberSigns>();

/** See `writingLocale`. */
export function numberSigns(locale: string): NumberSigns {
  let signs = known.get(locale);
  if (!signs) {
    // Chromium doesn't know Basque, which has the signs of Spanish.
    const format = new Intl.NumberFormat([locale, 'es'], { numberingSystem: 'latn' });
    const parts = format.formatToParts(1234567.5);
    const signOf = (type: string) => parts.find((part) => part.type === type)?.value ?? '';
    signs = { thousands: signOf('group'), decimals: signOf('decimal') };
    known.set(locale, signs);
  }
  return signs;
}
