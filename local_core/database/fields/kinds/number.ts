import { plainDigits } from '~/base/plain_digits.ts';
import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { NumberFormatPB } from '~proto/type_option_pb.ts';
import { refuse } from '../../../engine/refusal.ts';
import { type FieldKind, utf8 } from '../field_kind.ts';

/** The content is the number in plain digits, as many as were typed. */
export const number: FieldKind = {
  newName: (say) => say('Number'),
  newOption: () => writeTypeOption(FieldType.Number, { format: NumberFormatPB.Num }),
  checkOption: (option) => {
    read(option);
    return option;
  },
  cells: ({ typeOptionData }) => {
    const { format } = read(typeOptionData);
    return {
      encode: (content) => utf8(formatNumber(content, format)),
      texts: (content) => [formatNumber(content, format)],
      fromTexts: (texts) => readNumber(texts.join(', '), format) ?? '',
      fromTyping: (text) =>
        readNumber(text, format) ?? refuse(ErrorCode.InvalidParams, "This can't be read as a number."),
    };
  },
};

const read = (typeOptionData: Uint8Array) =>
  readTypeOption({ fieldType: FieldType.Number, typeOptionData }, FieldType.Number)!;

/** Nobody needs a longer number, and a whole book would take long to be read as one. */
const longestNumber = 1000;

const symbols: Partial<Record<NumberFormatPB, string>> = {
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

export function formatNumber(digits: string, format: NumberFormatPB): string {
  if (format === NumberFormatPB.Percent) return `${digits}%`;
  const symbol = symbols[format];
  if (!symbol) return digits;
  const [, sign, whole, rest] = /^(-?)(\d+)(.*)$/.exec(digits)!;
  return `${sign}${symbol}${whole!.replace(/\B(?=(\d{3})+$)/g, ',')}${rest}`;
}

/**
 * The plain digits of a number that was typed or shown; undefined when it is none. Both "1,234.5" and
 * "1.234,5" are read, as people write what they are used to.
 */
export function readNumber(text: string, format: NumberFormatPB): string | undefined {
  if (text.length > longestNumber) return undefined;
  // The symbol goes first, since some hold a point.
  const bare = inPlainSigns(text.replace(symbols[format] ?? '', '')).replace(/[\s%]/g, '');
  const digits = /^([+-]?)0*(\d*)(?:\.(\d*))?$/.exec(withPoint(bare));
  if (!digits || !/\d/.test(bare)) return undefined;
  const [, sign, whole, decimals] = digits;
  const value = (whole || '0') + (decimals ? `.${decimals}` : '');
  return sign === '-' && /[1-9]/.test(value) ? `-${value}` : value;
}

/** As an English keyboard writes it. Others have digits, points and a minus of their own. */
const inPlainSigns = (number: string) =>
  plainDigits(number).replace(/[−－٫．٬，٪％\u200e\u200f\u061c]/g, (sign) => plainSigns[sign] ?? '');

const plainSigns: Record<string, string> = {
  '−': '-',
  '－': '-',
  '٫': '.',
  '．': '.',
  '٬': ',',
  '，': ',',
};

/** The number with a point before its decimals and nothing between thousands. */
function withPoint(number: string): string {
  const comma = number.lastIndexOf(',');
  const point = number.lastIndexOf('.');
  if (comma < 0) return number;
  if (point > comma) return number.replaceAll(',', '');
  if (point >= 0) return number.replaceAll('.', '').replace(',', '.');
  return /^[+-]?[1-9]\d*(,\d{3})+$/.test(number) ? number.replaceAll(',', '') : number.replace(',', '.');
}
