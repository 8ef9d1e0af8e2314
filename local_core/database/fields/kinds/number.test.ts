/*
 * Checks how numbers are read from what people write, and how they are shown in the format of a
 * field. Numbers are decimal texts throughout, so long ones keep all digits and "1.250" keeps its
 * last zero. The tables go from signs and blanks over the habits of each language to texts that
 * only resemble numbers and must give undefined. One test joins both directions: whatever a format
 * shows must be read as the same number again.
 */
import { expect, it } from 'vitest';
import { numberSigns } from '~/base/writing/number_signs.ts';
import { plainNumber } from '~/base/writing/plain_number.ts';
import { NumberFormatPB as Format } from '~proto/type_option_pb.ts';
import { formatNumber, readNumber } from './number.ts';

const english = numberSigns('en');

// A sign followed by three digits separates thousands in English, so "1,234" is 1234, but "0,123"
// and "1,23" can only have decimals. Without a format in the third place the field has no currency
// and takes the signs of all. With one it takes only its own: "€5" is nothing in a field of
// dollars. Groups must be complete, so "12 05" and "1,234,56" are refused instead of being joined.
it.each<[string, string | undefined, Format?]>([
  ['1,234.50', '1234.50'],
  ['1.234,50', '1234.50'],
  ['1,234', '1234'],
  ['1,234,567', '1234567'],
  ['1.234.567', '1234567'],
  ['12,34,567', '1234567'],
  ["1'234.5", '1234.5'],
  ['0,123', '0.123'],
  ['1,23', '1.23'],
  ['-,5', '-0.5'],
  [' +007. ', '7'],
  ['-0', '0'],
  ['12.5 %', '12.5'],
  ['123456789012345678901234567890.12', '123456789012345678901234567890.12'],
  ['-$U1,234.50', '-1234.50', Format.UruguayanPeso],
  ['د.إ5.50', '5.50', Format.Dirham],
  ['۱۲٬۳۴۵٫۶', '12345.6'],
  ['١٫٢٥٠', '1.250'],
  ['\u200e−१२', '-12'],
  ['－１２．５％', '-12.5'],
  ['$12.50', '12.50'],
  ['-€3', '-3'],
  ['R$ -3', '-3'],
  ['1,200 kr', '1200'],
  ['$5', '5', Format.USD],
  ['$5', '5', Format.CanadianDollar],
  ['€5', undefined, Format.USD],
  ['C$5', undefined, Format.USD],
  ['12€50', undefined],
  ['1,23,4', undefined],
  ['1.23.4', undefined],
  ['12 345', '12345'],
  ['1 234 567,5', '1234567.5'],
  ['1\u202f250\u00a0€', '1250'],
  [' 12\r\n', '12'],
  ['12 %', '12'],
  ['$ 12.50', '12.50'],
  ['$   12.50 ', '12.50'],
  ['- 5', '-5'],
  ['(264.91)', '-264.91'],
  ['$ (1,200.50)', '-1200.50'],
  ['($12.50)', '-12.50'],
  [' €  -   ', '0'],
  [' -   € ', '0'],
  ['-', undefined],
  ['(030) 123 456', undefined],
  ['(-5)', undefined],
  ['12 05', undefined],
  ['10 20 30', undefined],
  ['1234 567', undefined],
  ['030 123 456', undefined],
  ['100\n200\n300', undefined],
  ['100\t200', undefined],
  ['10, 20', undefined],
  ['10 , 20', undefined],
  ['12,5.3', undefined],
  ['1,234,56', undefined],
  ['192.168.10', undefined],
  ['￥1,200', '1200'],
  ['１，２００円', '1200'],
  ['￥1,200', '1200', Format.Yen],
  ['12,50 zł', '12.50'],
  ['5 USD', '5'],
  ['US$5', '5'],
  ['$12.50 USD', '12.50', Format.USD],
  ['EUR 5', undefined, Format.USD],
  ['50,000đ', '50000'],
  ['50,000 ₫', '50000'],
  ['5,000원', '5000'],
  ['1 200 Kč', '1200'],
  ['500 K', undefined],
  ['5 L', undefined],
  ['Q3', undefined],
  ['5²', undefined],
  ['١٢،٥', '12.5'],
  ['۱۲/۵', undefined],
  ['5 apples', undefined],
  ['1e3', undefined],
  ['-', undefined],
])('reads "%s" as %s', (text, number, format = Format.Num) => {
  expect(readNumber(text, format, 'en')).toBe(number);
});

// One sign before three digits is the doubtful case, and the language decides it: "1,250" is 1250
// in English and 1.250 in German. With two digits behind it there is no doubt.
it.each([
  ['en', '1250', '1.250', '12.50', '1,250.5'],
  ['de-DE', '1.250', '1250', '12.50', '1.250,5'],
  ['de-CH', '1250', '1.250', '12.50', "1'250.5"],
  ['fr-FR', '1.250', '1250', '12.50', '1\u202f250,5'],
  ['ru-RU', '1.250', '1250', '12.50', '1\u00a0250,5'],
  ['eu-ES', '1.250', '1250', '12.50', '1.250,5'],
  ['ar-SA', '1250', '1.250', '12.50', '1,250.5'],
  ['ja-JP', '1250', '1.250', '12.50', '1,250.5'],
])('in %s, "1,250" is %s, "1.250" is %s, and "12.50" is what it is everywhere', (locale, ...numbers) => {
  const signs = numberSigns(locale);
  const [comma, point, decimals, shown] = numbers;
  const read = (text: string) => readNumber(text, Format.Num, locale);
  expect(['1,250', '1.250', '12.50'].map(read)).toEqual([comma, point, decimals]);
  // A sign that occurs twice can't stand before decimals, so this holds in every language.
  expect(['1,234,567', '1.234.567'].map(read)).toEqual(['1234567', '1234567']);
  // Systems write the Swiss sign in two ways.
  expect(formatNumber('1250.5', Format.Pound, signs).replace('’', "'")).toBe(`£${shown}0`);
});

// A dash behind the decimal sign stands for no cents: "20,-" is 20, but neither "20-" nor "20,-5"
// is a number. Signs may stand on either side, as in "EUR 12,50" and "12,50 Euro". The last group
// has phone numbers, dates, sums and addresses, whose digits must not be put together to a number.
it.each<[string, string, string | undefined]>([
  ['de-DE', '1.200,50 €', '1200.50'],
  ['de-DE', '12,50 EUR', '12.50'],
  ['de-DE', 'EUR 12,50', '12.50'],
  ['de-DE', '12,50 Euro', '12.50'],
  ['de-DE', '20,-', '20'],
  ['de-DE', '1.200,– €', '1200'],
  ['en', '1.200,-', '1200'],
  ['de-DE', '20,-5', undefined],
  ['de-DE', '20-', undefined],
  ['de-DE', '-12,5 %', '-12.5'],
  ['de-CH', "CHF 1'200.50", '1200.50'],
  ['de-CH', '5.-', '5'],
  ['de-CH', "Fr. 1'200.–", '1200'],
  ['fr-FR', '1 200,50 €', '1200.50'],
  ['fr-FR', '12 05', undefined],
  ['fr-FR', '06 12 34 56 78', undefined],
  ['fr-CA', '1 200,50 $', '1200.50'],
  ['es-VE', '1.200,50 €', '1200.50'],
  ['es-VE', 'US$ 12,50', '12.50'],
  ['es-VE', 'Bs. 12', undefined],
  ['pt-BR', 'R$ 1.200,50', '1200.50'],
  ['pl-PL', '1200,50 zł', '1200.50'],
  ['sv-SE', '1 200 kr', '1200'],
  ['sv-SE', '1 200:-', undefined],
  ['ru-RU', '1 200,50 ₽', '1200.50'],
  ['tr-TR', '₺1.200,50', '1200.50'],
  ['tr-TR', '%12,5', '12.5'],
  ['hin', '₹12,34,567', '1234567'],
  ['vi-VN', '50.000đ', '50000'],
  ['vi-VN', '1.200.000 VND', '1200000'],
  ['ja-JP', '￥1,200', '1200'],
  ['ja-JP', '１２００円', '1200'],
  ['zh-CN', '¥12.50', '12.50'],
  ['zh-CN', '12.5元', '12.5'],
  ['ko-KR', '5,000원', '5000'],
  ['th-TH', '฿1,200', '1200'],
  ['ar-SA', '١٬٢٠٠٫٥٠ ر.س.', '1200.50'],
  ['fa', '۱۲٬۵۰۰ ریال', '12500'],
  // What people write beside numbers, and isn't one.
  ['en', '10-20', undefined],
  ['en', '120*60*75', undefined],
  ['en', '3 x 5', undefined],
  ['en', '2 + 2', undefined],
  ['en', '12:30', undefined],
  ['en', '5/4/2027', undefined],
  ['de-DE', '5.4.2027', undefined],
  ['de-DE', '030 / 123 45', undefined],
  ['en', '+1 555 123 4567', undefined],
  ['en', 'Room 12', undefined],
  ['en', '12 Main St', undefined],
  ['en', '#12', undefined],
  ['en', '~5 km', undefined],
  ['ja-JP', '12個', undefined],
  ['ja-JP', '2027年', undefined],
])('where people write as in %s, "%s" is %s', (locale, text, number) => {
  expect(readNumber(text, Format.Num, locale)).toBe(number);
});

it('takes the slash on a Persian keyboard for the sign before decimals', () => {
  const read = (text: string) => readNumber(text, Format.Num, 'fa');
  // Only a single slash between Persian digits counts. Two of them make a date, and between Latin
  // digits it isn't taken for a decimal sign even in this language.
  expect(['۱۲/۵', '۱۲٫۵', '۱۴۰۲/۵/۱', '12/5'].map(read)).toEqual(['12.5', '12.5', undefined, undefined]);
});

it('reads every format that it writes, in each way of writing, also with another end', () => {
  // An enum of numbers also holds its names as values, so these are left out.
  const formats = Object.values(Format).filter((format) => typeof format === 'number');
  // This number has to grow with each new format, which is then tested with the others.
  expect(formats).toHaveLength(36);
  for (const format of formats) {
    for (const locale of ['en', 'de-DE', 'fr-FR', 'de-CH', 'hi-IN', 'fa', 'ar-SA']) {
      // Three decimals are the hard ones: "1.250" must not come back as 1250 where the shown sign
      // could also separate thousands.
      for (const number of ['-1234567.50', '1234', '0.53', '1.250', '0.125']) {
        const shown = formatNumber(number, format, numberSigns(locale));
        const read = (text: string) => readNumber(text, format, locale);
        expect(read(shown)).toBe(number);
        const plain = plainNumber(shown, locale);
        // Someone may add or remove a digit at the end of the plain form. From "1.250" this makes
        // "1.2507" and "1.25", and neither may turn into thousands.
        expect([plain, `${plain}7`, plain.slice(0, -1)].map(read)).toEqual([
          number,
          `${number}7`,
          number.slice(0, -1),
        ]);
      }
    }
  }
});

// Euros and dollars fill up a single decimal to two, but yen don't. Whole numbers get no decimals,
// and a third one isn't rounded away. A plain number has no signs between thousands, and content
// that isn't a number is shown as it is.
it.each<[string, Format, string]>([
  ['-1234.50', Format.USD, '-$1,234.50'],
  ['82.5', Format.EUR, '€82.50'],
  ['82.5', Format.Yen, '¥82.5'],
  ['82', Format.EUR, '€82'],
  ['0.125', Format.EUR, '€0.125'],
  ['12.5', Format.Percent, '12.5%'],
  ['1234.5', Format.Num, '1234.5'],
  // What a damaged store has left.
  ['12\ufffd4', Format.Num, '12\ufffd4'],
])('shows %s in format %i as %s', (number, format, shown) => {
  expect(formatNumber(number, format, english)).toBe(shown);
});
