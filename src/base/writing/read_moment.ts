import { plainSigns } from './plain_signs.ts';
import { withEnglishHalf } from './time_of_day.ts';

/**
 * The text with "16:05" where it has "16h05", "16 Uhr 5", "16時5分" or "16:05:00 Uhr", with "4:05 pm" for a Korean "오후 4:05",
 * and with "下午" for a Chinese evening.
 */
export const plainClock = (text: string): string =>
  plainSigns(text)
    .replace(hours, (_, hours: string, minutes = '') => `${hours}:${minutes.padStart(2, '0')}`)
    .replace(/(?<=\d:\d{2}):\d{2}(?!\d)/, '')
    .replace(wordBehind, '')
    .replace(/오([전후])\s?(\d{1,2}:\d{2})/, (_, half, time) => `${time} ${half === '전' ? 'am' : 'pm'}`)
    .replace(/[凌清]晨|早上|中午(?=1[01])/, '上午')
    .replace(/中午|晚上(?!12)/, '下午')
    .trim();

const hours =
  /(?<![\d:.])(\d{1,2})\s?(?:[h時时點点]|시|uhr)(?!\p{Script=Latin})(?:\s?(\d{1,2})(?!\d)(?:\s?(?:[分분]|min(?:\s?\d{1,2}\s?s)?(?!\p{L})))?)?/giu;
const wordBehind = /(?<=\d\s?|[ap]m\s)(?:uhr|hrs?|horas|น|बजे|ч|год)\.?$/iu;

/** The words before a time in the app's languages, as in "April 5, 2027 at 16:30". */
const before =
  'at|@|um|à|a las?|a les|alle ore|alle|ore|às|as|kl|o godzinie|o godz|godz|o|в|об?|saat|lúc|pukul|jam|เวลา|ساعت|الساعة|في|को|کو';
const halfOfDay = String.raw`\s*[ap]\.?\s?m\.?`;
/** "16:30", "4.30 pm" or "4 pm": an hour alone could be anything. */
const clock = String.raw`\d{1,2}(?:[:.]\d{2}(?:\.\d{2})?(?:${halfOfDay})?|${halfOfDay})`;
const atEnd = new RegExp(String.raw`^(.+?)(?:[\s,،(]+|(?<=\d)T)(?:(?:${before})\.?\s+)?(${clock})\)?$`, 'iu');
const atStart = new RegExp(String.raw`^(?:(?:${before})\.?\s+)?(${clock})[\s,،]+(.+)$`, 'iu');

/** Where a time follows its day without a blank, as in "4月5日16:30" and "4月5日(月)午後4:30". */
const timeBehindDay = /(?<=[日号號)]|期\p{Script=Han})(?=(?:\p{Script=Han}{2})?\d{1,2}:\d{2})/u;

/** None is longer, and a book would take long to be read as one. */
const longestMoment = 100;

/** The two parts of a text that names a day and a time, the time as "16:30" or "4:30 pm". Undefined for others. */
export function splitMoment(text: string, locale: string): { day: string; clock: string } | undefined {
  if (text.length > longestMoment) return undefined;
  const english = withEnglishHalf(plainClock(text).replace(timeBehindDay, ' '), locale);
  const [, day, time] = atEnd.exec(english) ?? [];
  const [, timeFirst, dayLast] = day ? [] : (atStart.exec(english) ?? []);
  const found = time ?? timeFirst;
  if (!found) return undefined;
  const [, hours, minutes = '00', half = ''] = /^(\d+)(?:[:.](\d+))?[^ap]*([ap]?)/i.exec(found)!;
  return { day: (day ?? dayLast)!, clock: `${hours}:${minutes}${half && ` ${half}m`}` };
}
