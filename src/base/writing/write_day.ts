import { DateFormatPB } from '~proto/type_option_pb.ts';
import { dateFormatIn } from './date_format.ts';

/** How days are written: `Friendly` in the words of the locale, which nobody misreads, the others in numbers. */
export interface DayWriting {
  readonly dateFormat: DateFormatPB;
  /** See `writingLocale`. */
  readonly locale: string;
}

export function writeDay(date: Date, { dateFormat, locale }: DayWriting): string {
  const [day, month, year] = [date.getDate(), date.getMonth() + 1, date.getFullYear()];
  switch (dateFormat) {
    case DateFormatPB.Local:
      return `${month}/${day}/${year}`;
    case DateFormatPB.US:
      return `${year}/${month}/${day}`;
    case DateFormatPB.ISO:
      return `${year}-${month}-${day}`;
    case DateFormatPB.DayMonthYear:
      return `${day}/${month}/${year}`;
    default:
      return friendlyFormat(locale).format(date);
  }
}

const friendlyFormats = new Map<string, Intl.DateTimeFormat>();

/** Writes a day with the name of its month: "Dec 31, 2026", "31. Dez. 2026", "2026年12月31日". */
export function friendlyFormat(locale: string, month: 'short' | 'long' = 'short'): Intl.DateTimeFormat {
  const key = `${locale} ${month}`;
  let format = friendlyFormats.get(key);
  if (!format) {
    format = dateFormatIn(locale, { day: 'numeric', month, year: 'numeric' });
    // In Portugal a short month is a number.
    if (!/\p{L}/u.test(format.format())) format = friendlyFormat(locale, 'long');
    friendlyFormats.set(key, format);
  }
  return format;
}
