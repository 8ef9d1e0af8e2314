/*
 * Checks where the keys for moving and selecting put the caret, in nested blocks, in code and
 * beside a divider. Each row gives a key, the blocks, and the selection before and after it; the
 * blocks themselves aren't to change. With Shift the selection's start stays and its end moves;
 * without it a selection collapses, to the side that the key points to.
 */
import { describe, expect, test } from 'vitest';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, type Selection, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { checkEdit } from '../services/testing/check_edit.ts';
import { block, bullet, divider } from '../services/testing/stored_blocks.ts';
import { press } from './testing/press_key.ts';

const list = [bullet('ab', bullet('cd'), bullet('ef')), paragraph('gh')];
/**
 * The line breaks stand at offsets 2 and 6, so the middle line reaches from 3 to 6. Home and End
 * stop at these places and not at the block's ends.
 */
const code = [block('code', 'ab\ncde\nf')];
const words = [paragraph('hello world')];
const from = (path: number[], offset: number, endPath: number[], endOffset: number): Selection => ({
  start: { path, offset },
  end: { path: endPath, offset: endOffset },
});

describe('the caret', () => {
  // A divider has two places for the caret, 0 and 1. ArrowRight from the text before it comes to
  // 0, a second press to 1. For a selection, left and right mean the order in the document and not
  // the direction in which it was drawn: from 5 back to 2, ArrowLeft gives 2 and ArrowRight 5.
  test.each<[string, NodeJson[], Selection, Selection]>([
    ['ArrowRight', list, caretAt([0], 2), caretAt([0, 0])],
    ['ArrowRight', list, caretAt([0, 1], 2), caretAt([1])],
    ['ArrowLeft', list, caretAt([1]), caretAt([0, 1], 2)],
    ['ArrowLeft', list, caretAt([0, 0]), caretAt([0], 2)],
    ['ArrowLeft', list, caretAt([0]), caretAt([0])],
    ['ArrowRight', [paragraph('a'), divider, paragraph('b')], caretAt([0], 1), caretAt([1])],
    ['ArrowRight', [divider, paragraph('b')], caretAt([0]), caretAt([0], 1)],
    ['ArrowLeft', words, selectionIn([0], 5, 2), caretAt([0], 2)],
    ['ArrowRight', words, selectionIn([0], 5, 2), caretAt([0], 5)],
    ['Home', words, caretAt([0], 5), caretAt([0])],
    ['End', words, selectionIn([0], 2, 5), caretAt([0], 11)],
    ['End', words, selectionIn([0], 11, 2), caretAt([0], 11)],
    ['Home', list, selectionIn([0, 1], 0, 1), caretAt([0, 1])],
    ['Home', list, caretAt([1]), caretAt([1])],
    ['End', list, caretAt([0], 2), caretAt([0], 2)],
    ['End', code, caretAt([0], 2), caretAt([0], 2)],
    ['Home', code, caretAt([0], 3), caretAt([0], 3)],
    ['End', list, from([0], 2, [1], 1), caretAt([1], 2)],
    ['Control+ArrowRight', words, caretAt([0], 5), caretAt([0], 11)],
    ['Control+ArrowLeft', words, caretAt([0], 6), caretAt([0])],
    ['Shift+ArrowRight', words, caretAt([0], 1), selectionIn([0], 1, 2)],
    ['Shift+ArrowLeft', words, selectionIn([0], 1, 2), caretAt([0], 1)],
    ['Shift+ArrowRight', list, caretAt([0, 1], 2), from([0, 1], 2, [1], 0)],
    ['Shift+End', list, from([0], 1, [1], 1), from([0], 1, [1], 2)],
    ['Shift+Home', code, caretAt([0], 5), selectionIn([0], 5, 3)],
    ['Shift+End', code, caretAt([0], 3), selectionIn([0], 3, 6)],
    ['Control+Shift+ArrowRight', words, caretAt([0], 2), selectionIn([0], 2, 5)],
    ['Control+Shift+ArrowRight', words, selectionIn([0], 2, 5), selectionIn([0], 2, 11)],
    ['Control+ArrowUp', [divider, ...list], caretAt([2], 1), caretAt([0])],
    ['Control+ArrowDown', [paragraph('a', paragraph('hello'))], caretAt([0]), caretAt([0, 0], 5)],
    ['Control+Shift+End', list, caretAt([0, 0], 1), from([0, 0], 1, [1], 2)],
    ['Control+Shift+ArrowDown', list, caretAt([0, 0], 1), from([0, 0], 1, [1], 2)],
  ])('%s in %j, from %j to %j', (keys, before, selection, selectionAfter) => {
    expect(checkEdit({ before, selection, edit: press(keys), selectionAfter })).toBe('handled');
  });

  // Without lines on a screen there is nothing to measure a step up by, so the key is left to
  // others. The walk in the browser test covers up and down.
  test('moves up and down only where lines can be seen', () => {
    expect(checkEdit({ before: words, selection: caretAt([0], 3), edit: press('ArrowUp') })).toBe('ignored');
  });
});
