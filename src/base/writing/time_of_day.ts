import { TimeFormatPB } from '~proto/type_option_pb.ts';
import { dateFormatIn } from './date_format.ts';

/** How times of day are written. */
export interface TimeWriting {
  readonly timeFormat: TimeFormatPB;
  /** See `writingLocale`. */
  readonly locale: string;
}

const twoDigits = (number: number) => String(number).padStart(2, '0');

/** "15:05", or with the language's word for the half of the day, where that stands: "03:05 PM", "午後03:05". */
export function writeTime(date: Date, { timeFormat, locale }: TimeWriting): string {
  if (timeFormat === TimeFormatPB.TwentyFourHour) {
    return `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;
  }
  const parts = halvesIn(locale).format.formatToParts(date);
  return (
    parts
      // Some languages have another sign between hours and minutes.
      .map(({ type, value }, index) =>
        type === 'literal' && parts[index - 1]!.type === 'hour' ? ':' : value,
      )
      .join('')
      .replace(/\s/g, ' ')
  );
}

/** What the language calls the halves of the day. */
export const wordsForHalves = (locale: string): readonly [am: string, pm: string] => halvesIn(locale).words;

/** A text that ends with a time, with "am" or "pm" behind it in place of the language's own word. */
export function withEnglishHalf(text: string, locale: string): string {
  const { am, pm } = halvesIn(locale);
  const put = (half: string) => (_: string, behindWord?: string, beforeWord?: string) =>
    `${behindWord ?? beforeWord} ${half}`;
  return text.trim().replace(am, put('am')).replace(pm, put('pm'));
}

interface Halves {
  readonly format: Intl.DateTimeFormat;
  readonly words: readonly [am: string, pm: string];
  /** Find a time with that word at the end of a text. */
  readonly am: RegExp;
  readonly pm: RegExp;
}

const known = new Map<string, Halves>();

function halvesIn(locale: string): Halves {
  let halves = known.get(locale);
  if (!halves) {
    const format = dateFormatIn(locale, { hour: '2-digit', minute: '2-digit', hourCycle: 'h12' });
    const words = [6, 18].map((hour) => wordAt(hour, format)) as [string, string];
    halves = { format, words, am: timeWith(words[0]), pm: timeWith(words[1]) };
    known.set(locale, halves);
  }
  return halves;
}

const wordAt = (hour: number, format: Intl.DateTimeFormat) =>
  format.formatToParts(new Date(2001, 0, 1, hour)).find(({ type }) => type === 'dayPeriod')?.value ??
  (hour < 12 ? 'AM' : 'PM');

/** Few people write the points and blanks of "p. m.". */
function timeWith(word: string): RegExp {
  const letters = word.match(/\p{L}\p{M}*/gu) ?? [];
  const written = letters.join(String.raw`[.\s]*`);
  const time = String.raw`(\d{1,2}(?:[:.]?\d{2})?)`;
  return new RegExp(String.raw`(?:(?<!\p{L})${written}\.?\s*${time}|${time}\s*${written}\.?)$`, 'iu');
}
