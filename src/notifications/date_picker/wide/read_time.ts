/*
 * Brings a typed clock into one plain form with an English half of the day, takes it apart with a
 * single pattern and checks the ranges last.
 */
import { plainClock } from '~/base/writing/read_moment.ts';
import { withEnglishHalf } from '~/base/writing/time_of_day.ts';
import type { TimeOfDay } from '~/ui_kit/pickers/time_wheel.tsx';

/** A typed time of day, such as "9", "17:30", "1730", "17h30", "5.30 pm" or "午後5:30". Undefined for what is none. */
export function readTime(text: string, locale: string): TimeOfDay | undefined {
  const english = withEnglishHalf(plainClock(text), locale);
  // Minutes need two digits. In "930" the hour first takes "93", finds a lone "0" behind it and
  // gives the 3 back: 9 and 30.
  const found = /^\s*(\d{1,2})(?:\s*[:.]?\s*(\d{2}))?\s*(?:([ap])\.?\s*m?\.?)?\s*$/i.exec(english);
  if (!found) return undefined;
  const [, hour, minute = 0, half] = found;
  const minutes = Number(minute);
  const typed = Number(hour);
  if (half && (typed < 1 || typed > 12)) return undefined;
  // Twelve counts as zero before the half is added: "12:05 AM" becomes 0:05, "12p" becomes 12 and
  // "5 pm" 17.
  const hours = half ? (typed % 12) + (half.toLowerCase() === 'p' ? 12 : 0) : typed;
  return hours < 24 && minutes < 60 ? { hours, minutes } : undefined;
}
