/*
 * Checks which ground and ink blockGroundOf gives for colours as blocks store them: none or
 * unreadable ones, named tints, and hex or rgb values.
 */
import { expect, test } from 'vitest';
import { Node } from '~/editor/core/node.ts';
import { byDayOrNight } from '~/ui_kit/theme/by_day_or_night.ts';
import { blockGroundOf } from './block_color.ts';

const quiet = { background: 'var(--sunken)' };

// In 0x values the opacity comes first, in CSS last: 0x4d9e9e9e becomes #9e9e9e4d. That half-clear
// ground gets an ink that depends on day or night.
test.each([
  [undefined, quiet],
  ['', quiet],
  ['velquist_theme_default_color', quiet],
  ['velquist_table_cell_default_color', quiet],
  ['0x00000000', quiet],
  ['no colour', quiet],
  ['velquist_them_color_tint7', { background: 'var(--tint7)', color: 'var(--on-tint)' }],
  ['0xffe8e0ff', { background: '#e8e0ff', color: '#1f2329' }],
  ['rgb(19, 23, 32)', { background: '#131720', color: '#f3f3f8' }],
  ['0x4d9e9e9e', { background: '#9e9e9e4d', color: byDayOrNight('#1f2329', '#f3f3f8') }],
])('words on the stored colour %j can be read', (bgColor, ground) => {
  const node = new Node({ type: 'callout', attributes: bgColor === undefined ? {} : { bgColor } });
  expect(blockGroundOf(node)).toMatchObject(ground);
});
