import { type NumberSigns, numberSigns } from '~/base/writing/number_signs.ts';
import { plainDigits } from '~/base/writing/plain_digits.ts';
import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { NumberFormatPB } from '~proto/type_option_pb.ts';
import { refuse } from '../../../engine/refusal.ts';
import { appWriting } from '../../../settings/app_language.ts';
import { type FieldKind, utf8 } from '../field_kind.ts';

/** The content is the number in plain digits, as many as were typed, with a point before its decimals. */
export const number: FieldKind = {
  keeps: 'digits',
  newName: (say) => say('Number'),
  newOption: () => writeTypeOption(FieldType.Number, { format: NumberFormatPB.Num }),
  checkOption: (option) => {
    read(option);
    return option;
  },
  cells: ({ typeOptionData }, store) => {
    const { format } = read(typeOptionData);
    const signs = numberSigns(appWriting(store));
    return {
      encode: (content) => utf8(formatNumber(content, format, signs)),
      texts: (content) => [formatNumber(content, format, signs)],
      fromTexts: (texts) => readNumber(texts.join(', '), format, signs) ?? '',
      fromTyping: (text) =>
        readNumber(text, format, signs) ?? refuse(ErrorCode.InvalidParams, "This can't be read as a number."),
    };
  },
};

const read = (typeOptionData: Uint8Array) =>
  readTypeOption({ fieldType: FieldType.Number, typeOptionData }, FieldType.Number)!;

/** Nobody needs a longer number, and a whole book would take long to be read as one. */
const longestNumber = 1000;

const currencies: Partial<Record<NumberFormatPB, string>> = {
  [NumberFormatPB.USD]: '$',
  [NumberFormatPB.CanadianDollar]: 'C$',
  [NumberFormatPB.EUR]: '€',
  [NumberFormatPB.Pound]: '£',
  [NumberFormatPB.Yen]: '¥',
  [NumberFormatPB.Ruble]: '₽',
  [NumberFormatPB.Rupee]: '₹',
  [NumberFormatPB.Won]: '₩',
  [NumberFormatPB.Yuan]: '¥',
  [NumberFormatPB.Real]: 'R$',
  [NumberFormatPB.Lira]: '₺',
  [NumberFormatPB.Rupiah]: 'Rp',
  [NumberFormatPB.Franc]: 'Fr',
  [NumberFormatPB.HongKongDollar]: 'HK$',
  [NumberFormatPB.NewZealandDollar]: 'NZ$',
  [NumberFormatPB.Krona]: 'kr',
  [NumberFormatPB.NorwegianKrone]: 'kr',
  [NumberFormatPB.MexicanPeso]: '$',
  [NumberFormatPB.Rand]: 'R',
  [NumberFormatPB.NewTaiwanDollar]: 'NT$',
  [NumberFormatPB.DanishKrone]: 'kr',
  [NumberFormatPB.Baht]: '฿',
  [NumberFormatPB.Forint]: 'Ft',
  [NumberFormatPB.Koruna]: 'Kč',
  [NumberFormatPB.Shekel]: '₪',
  [NumberFormatPB.ChileanPeso]: '$',
  [NumberFormatPB.PhilippinePeso]: '₱',
  [NumberFormatPB.Dirham]: 'د.إ',
  [NumberFormatPB.ColombianPeso]: '$',
  [NumberFormatPB.Riyal]: 'ر.س',
  [NumberFormatPB.Ringgit]: 'RM',
  [NumberFormatPB.Leu]: 'lei',
  [NumberFormatPB.ArgentinePeso]: '$',
  [NumberFormatPB.UruguayanPeso]: '$U',
};

/** Longer ones first: "R$" begins with "R". */
const allCurrencies = [...new Set(Object.values(currencies))].sort((a, b) => b.length - a.length);

/** Currencies without cents. */
const inWhole: readonly NumberFormatPB[] = [
  NumberFormatPB.Yen,
  NumberFormatPB.Won,
  NumberFormatPB.ChileanPeso,
];

export function formatNumber(digits: string, format: NumberFormatPB, signs: NumberSigns): string {
  const parts = /^(-?)(\d+)(?:\.(\d+))?$/.exec(digits);
  // What a damaged store has left of a number is seen as it stands, and can be mended.
  if (!parts) return digits;
  const [, minus, whole, decimals] = parts;
  const withDecimals = (whole: string, decimals?: string) =>
    decimals ? `${whole}${signs.decimals}${decimals}` : whole;
  const currency = currencies[format];
  if (!currency)
    return `${minus}${withDecimals(whole!, decimals)}${format === NumberFormatPB.Percent ? '%' : ''}`;
  const thousands = whole!.replace(/\B(?=(\d{3})+$)/g, signs.thousands);
  const cents = decimals?.length === 1 && !inWhole.includes(format) ? `${decimals}0` : decimals;
  return `${minus}${currency}${withDecimals(thousands, cents)}`;
}

/**
 * The plain digits of a number that was typed or shown; undefined when it is none. Both "1,234.5" and
 * "1.234,5" are read, as people write what they are used to; the signs decide what "1,234" is.
 */
export function readNumber(text: string, format: NumberFormatPB, signs: NumberSigns): string | undefined {
  if (text.length > longestNumber) return undefined;
  const bare = withoutCurrency(inPlainSigns(text).trim(), format).replace(between, '');
  const digits = /^([+-]?)0*(\d*)(?:\.(\d*))?$/.exec(withPoint(bare, signs));
  if (!digits || !/\d/.test(bare)) return undefined;
  const [, sign, whole, decimals] = digits;
  const value = (whole || '0') + (decimals ? `.${decimals}` : '');
  return sign === '-' && /[1-9]/.test(value) ? `-${value}` : value;
}

/** Only thousands have these between them. */
const between = /[\s%٪٬]|['’](?=\d{3}(?!\d))/g;

/** As an English keyboard writes it. Others have digits, points and a minus of their own. */
const inPlainSigns = (number: string) =>
  plainDigits(number).replace(/[−－．，％\u200e\u200f\u061c]/g, (sign) => plainSigns[sign] ?? '');

const plainSigns: Record<string, string> = { '−': '-', '－': '-', '．': '.', '，': ',', '％': '%' };

/** "$12.50", "-€3" and "1,200 kr" without the sign. A field without a currency takes each, the others only their own. */
function withoutCurrency(text: string, format: NumberFormatPB): string {
  const own = currencies[format];
  // Who counts in Canadian dollars leaves out the country.
  const known = own ? [own, ...(own.includes('$') ? ['$'] : [])] : allCurrencies;
  const minus = /^[+-]/.exec(text)?.[0] ?? '';
  const rest = text.slice(minus.length).trimStart();
  const first = known.find((sign) => rest.startsWith(sign));
  if (first) return minus + rest.slice(first.length);
  const last = known.find((sign) => rest.endsWith(sign));
  return last ? minus + rest.slice(0, -last.length) : text;
}

/** The number with a point before its decimals and nothing between thousands. */
function withPoint(number: string, signs: NumberSigns): string {
  // The Arabic sign begins decimals wherever it stands.
  if (number.includes('٫')) return number.replace('٫', '.');
  const comma = number.lastIndexOf(',');
  const point = number.lastIndexOf('.');
  if (comma < 0 && point < 0) return number;
  const last = comma > point ? ',' : '.';
  const isOneKind = comma < 0 || point < 0;
  // Decimals begin only once.
  const isBetweenThousands = last !== signs.decimals || number.indexOf(last) < number.lastIndexOf(last);
  if (isOneKind && isBetweenThousands && inThousands.test(number)) return number.replaceAll(last, '');
  return number.replaceAll(last === ',' ? '.' : ',', '').replace(last, '.');
}

/** Indians write 12,34,567. */
const inThousands = /^[+-]?[1-9]\d{0,2}([.,]\d{2,3})*[.,]\d{3}$/;
