/*
 * Checks how blocks change their level with Tab and Shift+Tab, and how `convertBlockTo` gives them
 * another type. Each case goes through `checkEdit` with the blocks and the selection before, and
 * mostly with both as they shall be afterwards. As blocks move, their paths change, so the
 * expected selection names new paths for the same text. Several selections run backwards, and have
 * to keep that direction.
 */
import { describe, expect, test } from 'vitest';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, type Selection, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { checkEdit } from '../services/testing/check_edit.ts';
import { blockWith, bullet, divider, heading } from '../services/testing/stored_blocks.ts';
import { convertBlockTo } from './convert_block.ts';
import { press } from './testing/press_key.ts';

const todo = (text: string, ...children: NodeJson[]) =>
  blockWith('todo_list', text, { checked: false }, ...children);
const ticked = blockWith('todo_list', 'a', { checked: true });
/**
 * The start may lie behind the end in the document, as in `from([2], 1, [1], 0)`; that is a
 * selection drawn upwards.
 */
const from = (path: number[], offset: number, endPath: number[], endOffset: number): Selection => ({
  start: { path, offset },
  end: { path: endPath, offset: endOffset },
});

describe('Tab and Shift+Tab', () => {
  // Each selected line moves by one level, whatever level it stands on. In the row with different
  // levels, "c" goes from [0, 1] beneath "b" to [0, 0, 0] and "d" from [1] beneath "a" to [0, 1].
  // "e" stays at the top, though the selection ends in it, because it ends before the first
  // letter; its path only shrinks from [2] to [1].
  test.each<[string, string, NodeJson[], Selection, NodeJson[], Selection]>([
    [
      'Tab puts the block last beneath the one before it',
      'Tab',
      [bullet('a', bullet('b')), paragraph('cd')],
      selectionIn([1], 2, 1),
      [bullet('a', bullet('b'), paragraph('cd'))],
      selectionIn([0, 1], 2, 1),
    ],
    [
      'Shift+Tab lifts it out with its children, and leaves its siblings',
      'Shift+Tab',
      [todo('a', todo('b', todo('c')), todo('d')), divider],
      caretAt([0, 0], 1),
      [todo('a', todo('d')), todo('b', todo('c')), divider],
      caretAt([1], 1),
    ],
    [
      'Tab puts neighbours beneath the one before them, and they keep their places to each other',
      'Tab',
      [bullet('a'), bullet('b', bullet('c')), bullet('d'), bullet('e')],
      from([2], 1, [1], 0),
      [bullet('a', bullet('b', bullet('c')), bullet('d')), bullet('e')],
      from([0, 1], 1, [0, 0], 0),
    ],
    [
      'Tab moves lines of different levels, each by one',
      'Tab',
      [bullet('a', bullet('b'), bullet('c')), bullet('d'), bullet('e')],
      from([0, 1], 0, [2], 0),
      [bullet('a', bullet('b', bullet('c')), bullet('d')), bullet('e')],
      from([0, 0, 0], 0, [1], 0),
    ],
    [
      'Shift+Tab lifts several out, in their order',
      'Shift+Tab',
      [bullet('a', bullet('b', bullet('c')), bullet('d'), bullet('e'))],
      from([0, 0, 0], 0, [0, 1], 1),
      [bullet('a', bullet('b'), bullet('c'), bullet('e')), bullet('d')],
      from([0, 1], 0, [1], 1),
    ],
  ])('%s', (_, keys, before, selection, after, selectionAfter) => {
    expect(checkEdit({ before, selection, edit: press(keys), after, selectionAfter })).toBe('handled');
  });

  // The key counts as handled even though no block moves. In the last row "b" has a block before
  // it and could move alone, but the first selected item can't, so both stay.
  test.each<[string, string, NodeJson[], Selection, string]>([
    ['the first item', 'Tab', [bullet('a')], caretAt([0]), 'handled'],
    ['a heading', 'Tab', [paragraph('a'), heading('b')], caretAt([1]), 'handled'],
    ['a block at the top', 'Shift+Tab', [paragraph('a')], caretAt([0]), 'handled'],
    ['a list from its first item on', 'Tab', [bullet('a'), bullet('b')], from([0], 0, [1], 1), 'handled'],
  ])('move %s nowhere', (_, keys, before, selection, answer) => {
    expect(checkEdit({ before, selection, edit: press(keys) })).toBe(answer);
  });
});

describe('turning blocks into others', () => {
  // A type that takes no children sends them behind the block, at its own level. So in "the same
  // at one level" the quote "a" gives up "b", which becomes [1], and "c" shifts from [1] to [2];
  // the selection's start shifts with it. A to-do keeps its children. Where every selected block
  // has the type already, the same call turns them back into paragraphs.
  test.each<[string, string, NodeJson[], Selection, NodeJson[], Selection]>([
    [
      'keeps children where they may stand',
      'todo_list',
      [paragraph('a', paragraph('b'))],
      caretAt([0], 1),
      [todo('a', paragraph('b'))],
      caretAt([0], 1),
    ],
    [
      'lets them follow elsewhere, and the selection stays on its text',
      'quote',
      [bullet('a', bullet('b'), bullet('c', bullet('d'))), paragraph('e'), paragraph('f')],
      from([0, 1], 1, [1], 1),
      [
        bullet('a', bullet('b'), blockWith('quote', 'c', {}), blockWith('quote', 'd', {})),
        blockWith('quote', 'e', {}),
        paragraph('f'),
      ],
      from([0, 1], 1, [1], 1),
    ],
    [
      'the same at one level',
      'quote',
      [bullet('a', bullet('b')), paragraph('c')],
      from([1], 1, [0], 0),
      [blockWith('quote', 'a', {}), blockWith('quote', 'b', {}), blockWith('quote', 'c', {})],
      from([2], 1, [0], 0),
    ],
    [
      'means no block before whose first letter the selection ends',
      'quote',
      [paragraph('a'), paragraph('b')],
      from([0], 0, [1], 0),
      [blockWith('quote', 'a', {}), paragraph('b')],
      from([0], 0, [1], 0),
    ],
    [
      'leaves pictures alone',
      'quote',
      [paragraph('a'), divider, paragraph('b')],
      from([0], 0, [2], 1),
      [blockWith('quote', 'a', {}), divider, blockWith('quote', 'b', {})],
      from([0], 0, [2], 1),
    ],
    [
      'and keeps the selection on a picture that no longer stands beneath its block',
      'quote',
      [paragraph('a', divider)],
      from([0], 0, [0, 0], 1),
      [blockWith('quote', 'a', {}), divider],
      from([0], 0, [1], 1),
    ],
    [
      'leaves those alone that have the type already',
      'todo_list',
      [ticked, bullet('b')],
      from([0], 0, [1], 1),
      [ticked, todo('b')],
      from([0], 0, [1], 1),
    ],
    [
      'makes paragraphs where all have it',
      'todo_list',
      [ticked, todo('b')],
      from([0], 0, [1], 1),
      [paragraph('a'), paragraph('b')],
      from([0], 0, [1], 1),
    ],
  ])('%s', (_, type, before, selection, after, selectionAfter) => {
    // Only a to-do needs an attribute of its own here; the expected quotes and paragraphs carry
    // none.
    const attributes = type === 'todo_list' ? { checked: false } : undefined;
    const edit = (state: Parameters<typeof convertBlockTo>[0]) => convertBlockTo(state, type, { attributes });
    checkEdit({ before, selection, edit, after, selectionAfter });
  });

  // A paragraph has the wanted type already, and what blocks of one type turn back into is a
  // paragraph too. The centred text shows that this doesn't reset the alignment.
  test('a paragraph that shall be one stays as it looks, and leaves nothing to take back', () => {
    const before = [blockWith('paragraph', 'a', { align: 'center' })];
    checkEdit({ before, selection: caretAt([0]), edit: (state) => convertBlockTo(state, 'paragraph') });
  });
});
