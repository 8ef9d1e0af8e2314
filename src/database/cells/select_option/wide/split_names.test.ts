/*
 * Runs splitNames over typed texts. Expected options are joined by a bar, since one of their names
 * holds a comma itself.
 */
import { expect, test } from 'vitest';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import { splitNames } from './split_names.ts';

/**
 * "Smith" also begins the second name, so "Smith," alone must wait, while "Smith, x" settles on
 * the first.
 */
const options = ['Smith', 'Smith, Jones & Co.', 'Tea'].map((name) => ({ name }) as SelectOptionPB);

test.each([
  ['tea,', 'Tea', ''],
  ['Tea, milk', 'Tea', 'milk'],
  ['Milk, tea, ha', 'Tea', 'Milk, ha'],
  ['Smith,', '', 'Smith,'],
  ['Smith, Jones & Co.', '', 'Smith, Jones & Co.'],
  ['Smith, x', 'Smith', 'x'],
  ['Smith, Jones & Co., Tea, b', 'Smith, Jones & Co.|Tea', 'b'],
])('"%s" chooses "%s" and leaves "%s"', (text, chosen, left) => {
  const { named, rest } = splitNames(text, options);
  expect([named.map(({ name }) => name).join('|'), rest]).toEqual([chosen, left]);
});
