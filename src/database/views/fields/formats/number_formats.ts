import { findWords } from '~/base/find_words.ts';
import { currentLocale, type TextKey, t } from '~/ui_kit/translations/index.ts';
import { NumberFormatPB } from '~proto/type_option_pb.ts';

interface Currency {
  readonly symbol: string;
  /** By which the browser knows what people call it. */
  readonly code: string;
  /** What it is called in English, and where the browser doesn't know it. */
  readonly name: string;
}

interface Plain {
  readonly symbol: string;
  readonly text: TextKey;
}

const currency = (name: string, symbol: string, code: string): Currency => ({ name, symbol, code });

/** In the order of the list. */
const formats: Record<NumberFormatPB, Currency | Plain> = {
  [NumberFormatPB.Num]: { symbol: '#', text: 'grid.field.numberFormatNumber' },
  [NumberFormatPB.USD]: currency('US dollar', '$', 'USD'),
  [NumberFormatPB.CanadianDollar]: currency('Canadian dollar', 'C$', 'CAD'),
  [NumberFormatPB.EUR]: currency('Euro', '€', 'EUR'),
  [NumberFormatPB.Pound]: currency('Pound', '£', 'GBP'),
  [NumberFormatPB.Yen]: currency('Yen', 'JPY ¥', 'JPY'),
  [NumberFormatPB.Ruble]: currency('Ruble', '₽', 'RUB'),
  [NumberFormatPB.Rupee]: currency('Rupee', '₹', 'INR'),
  [NumberFormatPB.Won]: currency('Won', '₩', 'KRW'),
  [NumberFormatPB.Yuan]: currency('Yuan', '¥', 'CNY'),
  [NumberFormatPB.Real]: currency('Real', 'R$', 'BRL'),
  [NumberFormatPB.Lira]: currency('Lira', '₺', 'TRY'),
  [NumberFormatPB.Rupiah]: currency('Rupiah', 'Rp', 'IDR'),
  [NumberFormatPB.Franc]: currency('Franc', 'Fr', 'CHF'),
  [NumberFormatPB.HongKongDollar]: currency('Hong Kong dollar', 'HK$', 'HKD'),
  [NumberFormatPB.NewZealandDollar]: currency('New Zealand dollar', 'NZ$', 'NZD'),
  [NumberFormatPB.Krona]: currency('Krona', 'kr', 'SEK'),
  [NumberFormatPB.NorwegianKrone]: currency('Norwegian krone', 'kr', 'NOK'),
  [NumberFormatPB.MexicanPeso]: currency('Mexican peso', '$', 'MXN'),
  [NumberFormatPB.Rand]: currency('Rand', 'R', 'ZAR'),
  [NumberFormatPB.NewTaiwanDollar]: currency('New Taiwan dollar', 'NT$', 'TWD'),
  [NumberFormatPB.DanishKrone]: currency('Danish crown', 'kr', 'DKK'),
  [NumberFormatPB.Baht]: currency('Baht', '฿', 'THB'),
  [NumberFormatPB.Forint]: currency('Forint', 'Ft', 'HUF'),
  [NumberFormatPB.Koruna]: currency('Koruna', 'Kč', 'CZK'),
  [NumberFormatPB.Shekel]: currency('Shekel', '₪', 'ILS'),
  [NumberFormatPB.ChileanPeso]: currency('Chilean peso', '$', 'CLP'),
  [NumberFormatPB.PhilippinePeso]: currency('Philippine peso', '₱', 'PHP'),
  [NumberFormatPB.Dirham]: currency('Dirham', 'د.إ', 'AED'),
  [NumberFormatPB.ColombianPeso]: currency('Colombian peso', '$', 'COP'),
  [NumberFormatPB.Riyal]: currency('Riyal', 'ر.س', 'SAR'),
  [NumberFormatPB.Ringgit]: currency('Ringgit', 'RM', 'MYR'),
  [NumberFormatPB.Leu]: currency('Leu', 'lei', 'RON'),
  [NumberFormatPB.ArgentinePeso]: currency('Argentine peso', '$', 'ARS'),
  [NumberFormatPB.UruguayanPeso]: currency('Uruguayan peso', '$U', 'UYU'),
  [NumberFormatPB.Percent]: { symbol: '%', text: 'grid.field.numberFormatPercent' },
};

/** As people call it in the app's language. */
export function currencyDisplayName(format: NumberFormatPB): string {
  const known = formats[format];
  if ('text' in known) return t(known.text);
  const locale = currentLocale();
  if (locale === 'en') return known.name;
  const name = new Intl.DisplayNames(locale, { type: 'currency', fallback: 'none' }).of(known.code);
  // Within a sentence some languages begin it with a small letter.
  return name ? name.charAt(0).toLocaleUpperCase(locale) + name.slice(1) : known.name;
}

export const currencySymbol = (format: NumberFormatPB): string => formats[format].symbol;

/** Those whose name has the words; all of them for none. */
export function findNumberFormats(words: string): NumberFormatPB[] {
  const isFound = findWords(words);
  return Object.keys(formats)
    .map(Number)
    .filter((format) => isFound(currencyDisplayName(format)));
}
