import { addDays } from '../calendar_day.ts';

/** "Tomorrow", "übermorgen", "avant-hier": every language has words for the days around this one. */
export function readNearDay(text: string, now: Date, locale: string): Date | undefined {
  const wanted = text.trim().toLowerCase();
  for (const language of [locale, 'en']) {
    const words = new Intl.RelativeTimeFormat(language, { numeric: 'auto' });
    // Days to come are tried first: in Hindi, "yesterday" and "tomorrow" are the same word.
    const days = [0, 1, 2, -1, -2].find((days) => words.format(days, 'day').toLowerCase() === wanted);
    if (days !== undefined) return addDays(now, days);
  }
  return undefined;
}
