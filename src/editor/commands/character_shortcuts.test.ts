/*
 * Checks what typing a blank, Enter or a divider's last sign does to the block at the caret.
 * `type` gives the character to the shortcuts: true means that one of them changed the text, false
 * that none took it. The blocks before a case hold the text without the typed character, since a
 * shortcut that applies doesn't insert it.
 */
import { describe, expect, test } from 'vitest';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { checkEdit } from '../services/testing/check_edit.ts';
import { block, blockWith, bullet, divider, heading, table } from '../services/testing/stored_blocks.ts';
import { type } from './testing/press_key.ts';

const todo = (text: string, checked: boolean) => blockWith('todo_list', text, { checked });
/**
 * Without a number the item simply counts on from the one above, so the attribute is left out.
 */
const numbered = (text: string, number?: number) =>
  blockWith('numbered_list', text, number ? { number } : {});

describe('a blank behind', () => {
  // The caret stands right behind the prefix, and what follows it becomes the new block's text:
  // "-" in "-text" leaves "text". Children stay beneath a list item, but a heading holds none, so
  // in the "#" row "b" and "d" follow it at the top, and "c" stays beneath "b". The "###" row
  // begins with a heading, as a heading may turn into one of another level.
  test.each<[string, NodeJson, NodeJson[]]>([
    ['*', paragraph('*'), [bullet('')]],
    ['-', heading('-text'), [bullet('text')]],
    ['[]', paragraph('[]a'), [todo('a', false)]],
    ['-[x]', bullet('-[x]a'), [todo('a', true)]],
    ['[ ]', bullet('[ ]a'), [todo('a', false)]],
    ['[ ]', paragraph('[ ]a'), [todo('a', false)]],
    ['"', paragraph('"a'), [block('quote', 'a')]],
    ['“', paragraph('“a'), [block('quote', 'a')]],
    ['”', paragraph('”a'), [block('quote', 'a')]],
    [
      '>',
      paragraph('>a', paragraph('b')),
      [blockWith('toggle_list', 'a', { collapsed: false }, paragraph('b'))],
    ],
    ['12.', paragraph('12.a'), [numbered('a', 12)]],
    ['۱۲.', paragraph('۱۲.a'), [numbered('a', 12)]],
    ['१.', paragraph('१.a'), [numbered('a', 1)]],
    ['###', heading('###a'), [heading('a', 3)]],
    [
      '#',
      paragraph('#a', paragraph('b', paragraph('c')), paragraph('d')),
      [heading('a'), paragraph('b', paragraph('c')), paragraph('d')],
    ],
    ['*', paragraph('*a', paragraph('b')), [bullet('a', paragraph('b'))]],
  ])('"%s" makes %j another block, and loses nothing', (prefix, before, after) => {
    const selection = caretAt([0], prefix.length);
    expect(
      checkEdit({
        before: [before],
        selection,
        edit: type(' '),
        after,
        selectionAfter: caretAt([0]),
        steps: 2,
      }),
    ).toBe(true);
  });

  // Cutting the prefix must work on the styled text and not on its plain letters, or the bold "b"
  // would lose its look.
  test('keeps the looks of the text', () => {
    const looks = { insert: 'b', attributes: { bold: true } };
    checkEdit({
      before: [{ type: 'paragraph', data: { delta: [{ insert: '*a' }, looks] } }],
      selection: caretAt([0], 1),
      edit: type(' '),
      after: [{ type: 'bulleted_list', data: { delta: [{ insert: 'a' }, looks] } }],
      steps: 2,
    });
  });

  // The signs have to be the whole text before the caret, so "a-" doesn't count as "-". A bullet
  // is not turned into a bullet again, and a heading takes six signs at most. Behind two items of
  // which the first has number 1, only 1 + 2 = 3 would go on with the list, so "5." stays text.
  test.each<[string, NodeJson[], number]>([
    ['a sign behind other text', [paragraph('a-')], 2],
    ['a sign that the block has already made true', [bullet('-')], 1],
    ['seven signs', [paragraph('#######')], 7],
    ['a number with a nought in front', [paragraph('01.')], 3],
    ['a number that does not follow', [numbered('a', 1), numbered('b'), paragraph('5.')], 2],
  ])('%s is only a blank', (_, before, offset) => {
    // The caret is in the last block; those before it are only the list above.
    expect(checkEdit({ before, selection: caretAt([before.length - 1], offset), edit: type(' ') })).toBe(
      false,
    );
  });

  // The topmost item of the run gives the start, and each item counts, with a number of its own or
  // not: 3 + 2 items = 5.
  test('a number goes on with the list above', () => {
    const above = [numbered('a', 3), numbered('b')];
    checkEdit({
      before: [...above, paragraph('5.')],
      selection: caretAt([2], 2),
      edit: type(' '),
      after: [...above, numbered('', 5)],
      steps: 2,
    });
  });
});

describe('Enter', () => {
  // A new to-do is never ticked, on whichever side of the old one it comes. Before a numbered item
  // the new one takes over its number; behind it, it gets none and counts on. In an empty item
  // Enter leads outwards instead of adding a line: a nested one rises to its parent's level and is
  // still a bullet, while one at the top or beneath a quote becomes a paragraph where it stands.
  test.each<[string, NodeJson[], ReturnType<typeof caretAt>, NodeJson[], ReturnType<typeof caretAt>]>([
    [
      'in a ticked to-do: the rest is a new one, not ticked',
      [todo('ab', true)],
      caretAt([0], 1),
      [todo('a', true), todo('b', false)],
      caretAt([1]),
    ],
    [
      'before a ticked to-do: it stays ticked, and the new one is not',
      [todo('a', true)],
      caretAt([0]),
      [todo('', false), todo('a', true)],
      caretAt([1]),
    ],
    [
      'before a numbered list: it begins with the same number',
      [numbered('a', 4)],
      caretAt([0]),
      [numbered('', 4), numbered('a', 4)],
      caretAt([1]),
    ],
    [
      'in a numbered item: the next one counts on',
      [numbered('ab', 4)],
      caretAt([0], 2),
      [numbered('ab', 4), numbered('')],
      caretAt([1]),
    ],
    ['in an empty item: out of the list', [bullet('')], caretAt([0]), [paragraph('')], caretAt([0])],
    [
      'in an empty nested item: one level up',
      [bullet('a', bullet(''))],
      caretAt([0, 0]),
      [bullet('a'), bullet('')],
      caretAt([1]),
    ],
    [
      'in an empty item beneath something that is no list',
      [block('quote', 'a', bullet(''))],
      caretAt([0, 0]),
      [block('quote', 'a', paragraph(''))],
      caretAt([0, 0]),
    ],
    ['before a heading', [heading('a')], caretAt([0]), [paragraph(''), heading('a')], caretAt([1])],
    ['in a heading', [heading('ab')], caretAt([0], 1), [heading('a'), paragraph('b')], caretAt([1])],
  ])('%s', (_, before, selection, after, selectionAfter) => {
    expect(checkEdit({ before, selection, edit: type('\n'), after, selectionAfter })).toBe(true);
  });
});

describe('a divider', () => {
  // A single long dash does for the two minuses. The block must hold nothing but these signs, as
  // its whole text is compared.
  test.each([
    ['-', '--'],
    ['-', '—'],
    ['*', '**'],
    ['_', '__'],
  ])('comes with "%s" behind "%s", and what was beneath follows', (sign, text) => {
    // One block becomes three: the divider at [0], an empty paragraph at [1] for the caret, and
    // the former child at [2], since a divider doesn't keep it.
    checkEdit({
      before: [paragraph(text, paragraph('a'))],
      selection: caretAt([0], text.length),
      edit: type(sign),
      after: [divider, paragraph(''), paragraph('a')],
      selectionAfter: caretAt([1]),
      steps: 2,
    });
  });

  // The path [0, 0, 0] leads through table and cell to the paragraph in it, and a block within a
  // cell is refused. With a selection there is no single caret, so the text isn't even looked at.
  test('comes neither in a table cell nor over a selection', () => {
    expect(checkEdit({ before: [table(['--'])], selection: caretAt([0, 0, 0], 2), edit: type('-') })).toBe(
      false,
    );
    expect(checkEdit({ before: [paragraph('--')], selection: selectionIn([0], 0, 2), edit: type('-') })).toBe(
      false,
    );
  });
});
