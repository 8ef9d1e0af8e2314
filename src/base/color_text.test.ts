import { expect, test } from 'vitest';
import { parseColorString } from './color_text.ts';

test.each<[string, number | null]>([
  ['rgb(255, 0, 0)', 0xffff0000],
  ['rgb(300,0,0)', 0xff2c0000],
  ['rgba(0, 0, 255, 0.5)', 0x7f0000ff],
  ['#00ff00', 0xff00ff00],
  ['0x80112233', 0x80112233],
  ['rgb( 1,2,3)', null],
  ['RGB(1,2,3)', null],
  ['rgb(1,2,3,4)', null],
  ['rgba(1,2,3)', null],
  ['rgba(1,2,3,0.5.5)', null],
  ['#fff', null],
  ['0X112233', null],
])('%s', (text, color) => {
  expect(parseColorString(text)).toBe(color);
});
