import type { BasqueDateFormat } from './basque_dates.ts';

const isBasque = (locale: string) => /^eu\b/.test(locale);
let ForBasque: typeof BasqueDateFormat | undefined;

/** Has the dates of a language ready, also in a browser that doesn't know them. */
export async function loadDates(language: string): Promise<void> {
  if (!isBasque(language) || Intl.DateTimeFormat.supportedLocalesOf('eu').length > 0) return;
  ForBasque = (await import('./basque_dates.ts')).BasqueDateFormat;
}

/** All languages have one calendar and the same digits here: `Intl` would otherwise take others for some. */
export function dateFormatIn(locale: string, options: Intl.DateTimeFormatOptions = {}): Intl.DateTimeFormat {
  const byOneCalendar = { calendar: 'gregory', numberingSystem: 'latn', ...options };
  return ForBasque && isBasque(locale)
    ? new ForBasque(byOneCalendar)
    : new Intl.DateTimeFormat(locale, byOneCalendar);
}
