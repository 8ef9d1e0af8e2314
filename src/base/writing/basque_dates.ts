/**
 * Writes Basque dates from three lists of words, which `getMonth` and `getDay` index: January and
 * Sunday must stand first. The constructor keeps the options, and `formatToParts` chooses the
 * layout by them, leaving what needs no names to the base class. `format` only joins these parts,
 * so both give the same text.
 */
const months =
  'urtarrila otsaila martxoa apirila maiatza ekaina uztaila abuztua iraila urria azaroa abendua'.split(' ');
const weekdays = 'igandea astelehena asteartea asteazkena osteguna ostirala larunbata'.split(' ');
const shortWeekdays = 'ig. al. ar. az. og. or. lr.'.split(' ');

/** For Chromium, which has no Basque dates and writes "2026 M12 31": writes them as far as the app asks for them. */
export class BasqueDateFormat extends Intl.DateTimeFormat {
  readonly #options: Intl.DateTimeFormatOptions;

  constructor(options: Intl.DateTimeFormatOptions = {}) {
    // What has no names is written as there: 2026/12/31 and 19:05.
    super(options.hour ? 'en-GB' : 'ja', options);
    this.#options = options;
  }

  override format(date?: Date | number): string {
    return this.formatToParts(date)
      .map(({ value }) => value)
      .join('');
  }

  override formatToParts(date?: Date | number): Intl.DateTimeFormatPart[] {
    const { dateStyle, month, weekday, day } = this.#options;
    // Without a date it is now, as with `Intl`.
    const on = date === undefined ? new Date() : new Date(date);
    const name = months[on.getMonth()]!;
    const space = { type: 'literal', value: ' ' } as const;
    // Must come before the next case, which would drop the day. 5 April 2027 becomes "2027(e)ko
    // apirilaren 5(a)", and "full" adds ", astelehena".
    if (dateStyle === 'full' || dateStyle === 'long' || (month === 'long' && day)) {
      const parts: Intl.DateTimeFormatPart[] = [
        { type: 'year', value: `${on.getFullYear()}(e)ko` },
        space,
        { type: 'month', value: `${name}ren` },
        space,
        { type: 'day', value: `${on.getDate()}(a)` },
      ];
      if (dateStyle !== 'full') return parts;
      return [...parts, { type: 'literal', value: ', ' }, { type: 'weekday', value: weekdays[on.getDay()]! }];
    }
    if (month === 'long') {
      return [{ type: 'year', value: `${on.getFullYear()}(e)ko` }, space, { type: 'month', value: name }];
    }
    // The first three letters and a point: 31 December 2026 is "2026 abe. 31".
    if (month === 'short') {
      return [
        { type: 'year', value: `${on.getFullYear()}` },
        space,
        { type: 'month', value: `${name.slice(0, 3)}.` },
        space,
        { type: 'day', value: `${on.getDate()}` },
      ];
    }
    // Reached only without a long or short month.
    if (weekday) {
      const names = weekday === 'long' ? weekdays : shortWeekdays;
      return [{ type: 'weekday', value: names[on.getDay()]! }];
    }
    return super.formatToParts(date);
  }
}
