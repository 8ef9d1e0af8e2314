/*
 * Gives number formats their names and signs, and finds them by name. Plain formats carry a sign
 * and a text key of their own; currencies take their code and sign from the shared currencies
 * table and their name from the browser's Intl data. Since formats is a Record over the whole
 * enum, a new format without an entry fails the type check.
 */
import { findWords } from '~/base/find_words.ts';
import { currencies } from '~/base/writing/currencies.ts';
import { currentLocale, type TextKey, t } from '~/ui_kit/translations/index.ts';
import { NumberFormatPB } from '~proto/type_option_pb.ts';

interface Plain {
  readonly sign: string;
  readonly text: TextKey;
}

/** In the order of the list. A currency has its English name, which serves where the browser doesn't know it. */
const formats: Record<NumberFormatPB, string | Plain> = {
  [NumberFormatPB.Num]: { sign: '#', text: 'grid.field.numberFormatNumber' },
  [NumberFormatPB.USD]: 'US dollar',
  [NumberFormatPB.CanadianDollar]: 'Canadian dollar',
  [NumberFormatPB.EUR]: 'Euro',
  [NumberFormatPB.Pound]: 'Pound',
  [NumberFormatPB.Yen]: 'Yen',
  [NumberFormatPB.Ruble]: 'Ruble',
  [NumberFormatPB.Rupee]: 'Rupee',
  [NumberFormatPB.Won]: 'Won',
  [NumberFormatPB.Yuan]: 'Yuan',
  [NumberFormatPB.Real]: 'Real',
  [NumberFormatPB.Lira]: 'Lira',
  [NumberFormatPB.Rupiah]: 'Rupiah',
  [NumberFormatPB.Franc]: 'Franc',
  [NumberFormatPB.HongKongDollar]: 'Hong Kong dollar',
  [NumberFormatPB.NewZealandDollar]: 'New Zealand dollar',
  [NumberFormatPB.Krona]: 'Krona',
  [NumberFormatPB.NorwegianKrone]: 'Norwegian krone',
  [NumberFormatPB.MexicanPeso]: 'Mexican peso',
  [NumberFormatPB.Rand]: 'Rand',
  [NumberFormatPB.NewTaiwanDollar]: 'New Taiwan dollar',
  [NumberFormatPB.DanishKrone]: 'Danish crown',
  [NumberFormatPB.Baht]: 'Baht',
  [NumberFormatPB.Forint]: 'Forint',
  [NumberFormatPB.Koruna]: 'Koruna',
  [NumberFormatPB.Shekel]: 'Shekel',
  [NumberFormatPB.ChileanPeso]: 'Chilean peso',
  [NumberFormatPB.PhilippinePeso]: 'Philippine peso',
  [NumberFormatPB.Dirham]: 'Dirham',
  [NumberFormatPB.ColombianPeso]: 'Colombian peso',
  [NumberFormatPB.Riyal]: 'Riyal',
  [NumberFormatPB.Ringgit]: 'Ringgit',
  [NumberFormatPB.Leu]: 'Leu',
  [NumberFormatPB.ArgentinePeso]: 'Argentine peso',
  [NumberFormatPB.UruguayanPeso]: 'Uruguayan peso',
  [NumberFormatPB.Percent]: { sign: '%', text: 'grid.field.numberFormatPercent' },
};

/** As people call it in the app's language. */
export function currencyDisplayName(format: NumberFormatPB): string {
  const known = formats[format];
  if (typeof known === 'object') return t(known.text);
  const locale = currentLocale();
  // English uses the names in the table above, without asking Intl.
  if (locale === 'en') return known;
  // Plain formats have returned by now, so only currencies are looked up. Each needs an entry in
  // that table, or taking it apart throws.
  const [, code] = currencies[format]!;
  // With fallback 'none' an unknown code gives undefined instead of the code itself, so the
  // English name can step in below. In fr-FR, "franc suisse" comes out as "Franc suisse".
  const name = new Intl.DisplayNames(locale, { type: 'currency', fallback: 'none' }).of(code);
  // Within a sentence some languages begin it with a small letter.
  return name ? name.charAt(0).toLocaleUpperCase(locale) + name.slice(1) : known;
}

export function currencySymbol(format: NumberFormatPB): string {
  const known = formats[format];
  if (typeof known === 'object') return known.sign;
  // The yen gets its code in front of the sign; other currencies show the sign alone.
  const [sign, code] = currencies[format]!;
  // The yuan has the same sign.
  return format === NumberFormatPB.Yen ? `${code} ${sign}` : sign;
}

/** Those whose name has the words; all of them for none. */
export function findNumberFormats(words: string): NumberFormatPB[] {
  // The words are prepared once, then tested against each name as displayed. So "franken" finds
  // nothing in English, but "Schweizer Franken" in de-DE.
  const isFound = findWords(words);
  // Object keys are strings, hence the step back to numbers. Keys that are whole numbers come in
  // ascending order, so the result follows the enum's values and not the order in which the
  // entries are written.
  return Object.keys(formats)
    .map(Number)
    .filter((format) => isFound(currencyDisplayName(format)));
}
