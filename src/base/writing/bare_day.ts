import { dateFormatIn } from './date_format.ts';

/**
 * A day without what people write around it: "April 5 2027" for "Monday, April 5th, 2027", "5 avril 2027" for "le lundi
 * 5 avril 2027". Such words say nothing that the rest doesn't.
 */
export function bareDay(text: string, locale: string): string {
  return text
    .replace(/’/g, "'")
    .replace(article, '')
    .replace(weekdaysIn(locale), '')
    .replace(endings, '')
    .replace(joining, '')
    .replace(/\s+năm\s+/, ', ')
    .replace(islamicEra, '')
    .trim();
}

const article = /^(?:the|on|den|am|le|el|il|em|día|dia|tanggal|tgl\.?|ngày)\s+/iu;

/** "1st", "1er", "1º", "1:a", "5-го", "5-én" and the Basque "5(a)", as they stand behind a number. */
const endings =
  /(?<=\d)(?:st|nd|rd|th|er|re|e|\.?[ºª°]|:[ae]|-?(?:го|е|є)|-j?[áéaeÁÉ]n|-j?[ei]|\(a\)|\(e\)ko)(?=[\s,،]|$)/giu;

/** "5 of April", "5 de abril del 2027", "5 d'abril", and the Thai eras. */
const joining = /(?<=^|\s)(?:(?:of|den|de|del|do|di)\s+|d'|[คพ]\.ศ\.\s*)(?=[\p{L}\d])/giu;

const islamicEra = /\s*هـ$/;

const known = new Map<string, RegExp>();

/** Finds the name of a weekday where a date begins or ends, in the language or in English. */
function weekdaysIn(locale: string): RegExp {
  let weekdays = known.get(locale);
  if (!weekdays) {
    const any = [...new Set([...weekdayNames(locale), ...weekdayNames('en')])]
      .sort((a, b) => b.length - a.length)
      .map((name) => name.replace(/[.()]/g, String.raw`\$&`))
      .join('|');
    weekdays = new RegExp(
      String.raw`^(?:${any})(?!\p{L})[\s.,،፣]*|[\s,،(（]*(?<!\p{Script=Latin})(?:${any})\.?[)）]?$`,
      'iu',
    );
    known.set(locale, weekdays);
  }
  return weekdays;
}

/** The names of weekdays, long and short, as they are written alone and within a date. */
function weekdayNames(locale: string): string[] {
  const week = Array.from({ length: 7 }, (_, day) => new Date(2001, 0, 7 + day));
  const names = (['long', 'short'] as const).flatMap((weekday) => {
    const alone = dateFormatIn(locale, { weekday });
    const inDate = dateFormatIn(locale, { weekday, day: 'numeric', month: 'long', year: 'numeric' });
    return week.flatMap((day) => [alone.format(day), firstWord(inDate.formatToParts(day))]);
  });
  // Brazilians leave out the "-feira" of working days.
  return [...names, ...names.map((name) => name.replace(/-feira$/, ''))]
    .map((name) => name.replace(/[\s.,،፣]+$/, ''))
    .filter(Boolean);
}

/** Thais join the weekday to the date by a syllable. */
const firstWord = ([first, next]: Intl.DateTimeFormatPart[]): string =>
  first?.type === 'weekday' ? first.value + next!.value : '';
