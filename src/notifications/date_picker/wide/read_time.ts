import { plainDigits } from '~/base/writing/plain_digits.ts';
import type { TimeOfDay } from '~/ui_kit/pickers/time_wheel.tsx';

/** A typed time of day, such as "9", "17:30", "1730" or "5.30 pm". Undefined for what is none. */
export function readTime(text: string): TimeOfDay | undefined {
  const found = /^\s*(\d{1,2})(?:\s*[:.]?\s*(\d{2}))?\s*(?:([ap])\.?\s*m?\.?)?\s*$/i.exec(plainDigits(text));
  if (!found) return undefined;
  const [, hour, minute = 0, half] = found;
  const minutes = Number(minute);
  const typed = Number(hour);
  if (half && (typed < 1 || typed > 12)) return undefined;
  const hours = half ? (typed % 12) + (half.toLowerCase() === 'p' ? 12 : 0) : typed;
  return hours < 24 && minutes < 60 ? { hours, minutes } : undefined;
}
