/*
 * Checks how a list of block actions is read: the usual ones without a list, the given order with
 * one, and an error that repeats the unknown name.
 */
import { expect, test } from 'vitest';
import { readBlockActions } from './mobile_block_action_type.ts';

test('lists the actions that the address names, or the usual ones', () => {
  expect(readBlockActions(null)).toEqual(['delete', 'duplicate', 'insertAbove', 'insertBelow']);
  expect(readBlockActions('MobileBlockActionType.color,MobileBlockActionType.delete')).toEqual([
    'color',
    'delete',
  ]);
});

// `toString` is inherited by ordinary objects, so this case passes only if the reader looks at own
// keys alone.
test.each(['', 'delete', 'MobileBlockActionType.toString'])('refuses %j', (name) => {
  expect(() => readBlockActions(`MobileBlockActionType.color,${name}`)).toThrow(
    `Unknown action string: ${name}`,
  );
});
