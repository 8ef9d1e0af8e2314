import { expect, it } from 'vitest';
import { NumberFormatPB as Format } from '~proto/type_option_pb.ts';
import { formatNumber, readNumber } from './number.ts';

it.each<[string, string | undefined, Format?]>([
  ['1,234.50', '1234.50'],
  ['1.234,50', '1234.50'],
  ['1,234', '1234'],
  ['1,234,567', '1234567'],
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
  ['\u200e−१२', '-12'],
  ['－１２．５％', '-12.5'],
  ['1,23,4', undefined],
  ['1.234.567', undefined],
  ['€5', undefined],
  ['5 apples', undefined],
  ['1e3', undefined],
  ['-', undefined],
])('reads "%s" as %s', (text, number, format = Format.Num) => {
  expect(readNumber(text, format)).toBe(number);
});

it('reads every format that it writes', () => {
  const formats = Object.values(Format).filter((format) => typeof format === 'number');
  expect(formats).toHaveLength(36);
  for (const format of formats) {
    for (const number of ['-1234567.50', '1234', '0.5']) {
      expect(readNumber(formatNumber(number, format), format)).toBe(number);
    }
  }
  expect(formatNumber('-1234.50', Format.USD)).toBe('-$1,234.50');
  expect(formatNumber('12.5', Format.Percent)).toBe('12.5%');
  expect(formatNumber('1234', Format.Num)).toBe('1234');
});
