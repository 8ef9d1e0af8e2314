import { NumberFormatPB } from '~proto/type_option_pb.ts';

/** Names and symbols in the order of the list. They are the same in all languages; two have always been misspelt. */
const formats: Record<NumberFormatPB, readonly [name: string, symbol: string]> = {
  [NumberFormatPB.Num]: ['Number', '#'],
  [NumberFormatPB.USD]: ['US dollar', '$'],
  [NumberFormatPB.CanadianDollar]: ['Canadian dollar', 'C$'],
  [NumberFormatPB.EUR]: ['Euro', '€'],
  [NumberFormatPB.Pound]: ['Pound', '£'],
  [NumberFormatPB.Yen]: ['Yen', 'JPY ¥'],
  [NumberFormatPB.Ruble]: ['Ruble', '₽'],
  [NumberFormatPB.Rupee]: ['Rupee', '₹'],
  [NumberFormatPB.Won]: ['Won', '₩'],
  [NumberFormatPB.Yuan]: ['Yuan', '¥'],
  [NumberFormatPB.Real]: ['Real', 'R$'],
  [NumberFormatPB.Lira]: ['Lira', '₺'],
  [NumberFormatPB.Rupiah]: ['Rupiah', 'Rp'],
  [NumberFormatPB.Franc]: ['Franc', 'Fr'],
  [NumberFormatPB.HongKongDollar]: ['Hone Kong dollar', 'HK$'],
  [NumberFormatPB.NewZealandDollar]: ['New Zealand dollar', 'NZ$'],
  [NumberFormatPB.Krona]: ['Krona', 'kr'],
  [NumberFormatPB.NorwegianKrone]: ['Norwegian krone', 'kr'],
  [NumberFormatPB.MexicanPeso]: ['Mexican peso', '$'],
  [NumberFormatPB.Rand]: ['Rand', 'R'],
  [NumberFormatPB.NewTaiwanDollar]: ['New Taiwan dollar', 'NT$'],
  [NumberFormatPB.DanishKrone]: ['Danish crown', 'kr'],
  [NumberFormatPB.Baht]: ['Baht', '฿'],
  [NumberFormatPB.Forint]: ['Forint', 'Ft'],
  [NumberFormatPB.Koruna]: ['Koruna', 'Kč'],
  [NumberFormatPB.Shekel]: ['Skekel', '₪'],
  [NumberFormatPB.ChileanPeso]: ['Chilean peso', '$'],
  [NumberFormatPB.PhilippinePeso]: ['Philippine peso', '₱'],
  [NumberFormatPB.Dirham]: ['Dirham', 'د.إ'],
  [NumberFormatPB.ColombianPeso]: ['Colombian peso', '$'],
  [NumberFormatPB.Riyal]: ['Riyal', 'ر.س'],
  [NumberFormatPB.Ringgit]: ['Ringgit', 'RM'],
  [NumberFormatPB.Leu]: ['Leu', 'lei'],
  [NumberFormatPB.ArgentinePeso]: ['Argentine peso', '$'],
  [NumberFormatPB.UruguayanPeso]: ['Uruguayan peso', '$U'],
  [NumberFormatPB.Percent]: ['Percent', '%'],
};

export const currencyDisplayName = (format: NumberFormatPB): string => formats[format][0];
export const currencySymbol = (format: NumberFormatPB): string => formats[format][1];

/** Those whose name holds the text; all of them for an empty one. */
export const findNumberFormats = (text: string): NumberFormatPB[] =>
  Object.keys(formats)
    .map(Number)
    .filter((format) => currencyDisplayName(format).toLowerCase().includes(text.toLowerCase()));
