/*
 * Checks the way from typed colour fields to the stored text and back.
 */
import { expect, test } from 'vitest';
import { parseColorString } from '~/base/color_text.ts';
import { composeCustomColor, typedColorOf } from './custom_color.ts';

// Per cent become a byte: 30 × 2.55 = 76.5, rounded to 77, is 4d. 150 is capped at 100, while a
// sign or a letter makes the field unreadable.
test.each([
  ['FF0000', '50', '0x7fFF0000'],
  ['#9e9e9e', '30 %', '0x4d9e9e9e'],
  ['FF0000', '', '0xffFF0000'],
  ['FF0000', '0', '0x00FF0000'],
  ['FF0000', '2', '0x05FF0000'],
  ['FF0000', '150', '0xffFF0000'],
  ['1234567', '100', null],
  ['12345', '100', null],
  ['zz', '100', null],
  ['FF0000', '5a', null],
  ['FF0000', '-5', null],
])('%j at %j is stored as %j', (hex, opacity, stored) => {
  expect(composeCustomColor({ hex, opacity })).toBe(stored);
  if (stored) expect(parseColorString(stored)).not.toBeNull();
});

// The way back rounds as well: 4d is 77, and 77 / 2.55 = 30.2 is shown as 30.
test.each([
  ['0x4d9e9e9e', { hex: '9E9E9E', opacity: '30' }],
  ['#ffe088', { hex: 'FFE088', opacity: '100' }],
  ['velquist_them_color_tint1', { hex: 'FFFFFF', opacity: '100' }],
  ['', { hex: 'FFFFFF', opacity: '100' }],
])('the fields show %j as %j', (stored, typed) => {
  expect(typedColorOf(stored)).toEqual(typed);
});
