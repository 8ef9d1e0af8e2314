import { type NumberSigns, numberSigns } from '~/base/writing/number_signs.ts';
import { noCents, plainNumberSigns } from '~/base/writing/plain_signs.ts';
import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { NumberFormatPB } from '~proto/type_option_pb.ts';
import { refuse } from '../../../engine/refusal.ts';
import { appWriting } from '../../../settings/app_language.ts';
import { type FieldKind, onlyText, utf8 } from '../field_kind.ts';
import { currencyShown, currencySigns } from './currency_signs.ts';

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
    const locale = appWriting(store);
    const signs = numberSigns(locale);
    return {
      encode: (content) => utf8(formatNumber(content, format, signs)),
      texts: (content) => [formatNumber(content, format, signs)],
      fromTexts: (texts) => readNumber(onlyText(texts), format, locale) ?? '',
      fromTyping: (text) =>
        readNumber(text, format, locale) ??
        refuse(ErrorCode.InvalidParams, "This can't be read as a number."),
    };
  },
};

const read = (typeOptionData: Uint8Array) =>
  readTypeOption({ fieldType: FieldType.Number, typeOptionData }, FieldType.Number)!;

/** Nobody needs a longer number, and a whole book would take long to be read as one. */
const longestNumber = 1000;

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
  const currency = currencyShown(format);
  if (!currency)
    return `${minus}${withDecimals(whole!, decimals)}${format === NumberFormatPB.Percent ? '%' : ''}`;
  const thousands = whole!.replace(/\B(?=(\d{3})+$)/g, signs.thousands);
  const cents = decimals?.length === 1 && !inWhole.includes(format) ? `${decimals}0` : decimals;
  return `${minus}${currency}${withDecimals(thousands, cents)}`;
}

/**
 * The plain digits of a number that was typed or shown; undefined when it is none. Both "1,234.5" and
 * "1.234,5" are read, as people write what they are used to; the locale decides what "1,234" is.
 */
export function readNumber(text: string, format: NumberFormatPB, locale: string): string | undefined {
  if (text.length > longestNumber) return undefined;
  // Accountants write a negative number in brackets: "(12.50)", "$ (12.50)".
  const plain = plainNumberSigns(text, locale)
    .replace(/^([^\d(]*)\(([^()]+)\)([^\d)]*)$/, '-$1$2$3')
    .replace(noCents, '$1');
  // Most numbers have no currency sign, and the first list of all signs takes a moment to make.
  const signs = /^[\d\s.,+-]*$/.test(plain) ? [] : currencySigns(format, locale);
  const [minus, number] = withoutCurrency(plain, signs);
  // In place of zero they write a dash beside the currency: "$ -", "- €".
  if (!number && minus === '-' && plain !== '-') return '0';
  const at = decimalsAt(number, numberSigns(locale));
  const [whole, sign, decimals] = [number.slice(0, at), number.charAt(at), number.slice(at + 1)];
  // What begins the decimals doesn't stand between thousands, too.
  const isWhole = /^\d*$/.test(whole) || (inThousands.test(whole) && !(sign && whole.includes(sign)));
  if (!isWhole || !/^\d*$/.test(decimals) || !(whole || decimals)) return undefined;
  const value = (whole.replace(/\D|^0+/g, '') || '0') + (decimals && `.${decimals}`);
  return minus === '-' && /[1-9]/.test(value) ? `-${value}` : value;
}

/** "$12.50", "-€3", "R$ -3", "5 %" and "1,200 kr" as their minus and what is left. */
function withoutCurrency(text: string, signs: readonly string[]): [minus: string, number: string] {
  let minus = '';
  let rest = text;
  const takeMinus = () => {
    if (minus || !/^[+-]/.test(rest)) return;
    minus = rest.charAt(0);
    rest = rest.slice(1).trimStart();
  };
  takeMinus();
  const first = signs.find((sign) => rest.startsWith(sign)) ?? '';
  rest = rest.slice(first.length).trimStart();
  takeMinus();
  const last = signs.find((sign) => rest.endsWith(sign)) ?? '';
  return [minus, rest.slice(0, rest.length - last.length).trimEnd()];
}

/** Where the sign before the decimals stands, or the number's end. */
function decimalsAt(number: string, signs: NumberSigns): number {
  // The Arabic sign begins decimals wherever it stands.
  if (number.includes('٫')) return number.indexOf('٫');
  const at = Math.max(number.lastIndexOf(','), number.lastIndexOf('.'));
  if (at < 0) return number.length;
  const sign = number.charAt(at);
  // The locale's sign before decimals separates thousands when there are several of it.
  const isBetweenThousands = sign !== signs.decimals || number.indexOf(sign) < at;
  return isBetweenThousands && inThousands.test(number) ? number.length : at;
}

/** One kind of sign stands between them. Indians write 12,34,567. */
const inThousands = /^[1-9]\d{0,2}(?:( \d{3})+|(['’]\d{3})+|(٬\d{3})+|(\.\d{3})+|(,\d{2,3})*,\d{3})$/;
