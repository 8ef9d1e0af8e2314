import { currencies } from '~/base/writing/currencies.ts';
import { unseenSigns } from '~/base/writing/plain_signs.ts';
import type { NumberFormatPB } from '~proto/type_option_pb.ts';

/** What keyboards write beside the signs that `Intl` knows. */
const typedSigns: Record<string, readonly string[]> = {
  USD: ['US$'],
  EUR: ['Euro', 'euro', 'Euros', 'euros'],
  CHF: ['Fr.', 'Franken'],
  JPY: ['¥', '円'],
  CNY: ['¥', '元'],
  KRW: ['원'],
  VND: ['đ'],
};

/** Undefined for a format without a currency. */
export const currencyShown = (format: NumberFormatPB): string | undefined => currencies[format]?.[0];

const known = new Map<string, readonly string[]>();

/**
 * The signs that may stand before or behind a number in such a field, longer ones first: "R$" begins with "R". A field
 * without a currency takes those of each, the others only their own. "%" may stand anywhere.
 */
export function currencySigns(format: NumberFormatPB, locale: string): readonly string[] {
  const own = currencies[format];
  const key = `${own?.[1] ?? ''} ${locale}`;
  let signs = known.get(key);
  if (!signs) {
    const all = own
      ? [own[0], ...signsOf(own[1], locale)]
      : [
          ...Object.values(currencies).map(([sign]) => sign),
          ...Intl.supportedValuesOf('currency')
            .flatMap((code) => signsOf(code, locale))
            // "500 K" and "5 L" are no prices.
            .filter((sign) => !/^[A-Z]$/.test(sign)),
        ];
    signs = [...new Set([...all, '%', '٪'])].sort((a, b) => b.length - a.length);
    known.set(key, signs);
  }
  return signs;
}

/** As people write the currency in this language and in English. */
function signsOf(currency: string, locale: string): string[] {
  const written = [locale, 'en'].flatMap((language) =>
    (['symbol', 'narrowSymbol'] as const).map((currencyDisplay) => {
      const format = new Intl.NumberFormat(language, { style: 'currency', currency, currencyDisplay });
      const sign = format.formatToParts(0).find(({ type }) => type === 'currency')?.value ?? currency;
      // In the form that numbers have when they are read: without invisible signs, and none of double width.
      return sign.replace(unseenSigns, '').normalize('NFKC');
    }),
  );
  return [currency, ...written, ...(typedSigns[currency] ?? [])];
}
