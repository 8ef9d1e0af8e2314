/*
 * Drives a whole editor in a real browser with keys, composed words and clicks, and compares what
 * the screen shows with the document. A test opens an editor and puts the caret somewhere, sends
 * input, and mostly calls checkScreen before it looks at the texts or blocks. Ordinary keys go
 * through userEvent; compose, commit and deleteBySoftKeyboard play an input method, which changes
 * the field without naming a key. The editor is shared through one variable and closed after each
 * test.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { seeded } from '~/base/testing/chance.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { undoCommand } from '~/editor/core/undo_commands.ts';
import { bullet, divider, heading } from '../services/testing/stored_blocks.ts';
import { convertBlockTo } from './convert_block.ts';
import {
  commit,
  compose,
  deleteBySoftKeyboard,
  EditorOnScreen,
  nextFrame,
} from './testing/editor_on_screen.tsx';

let editor: EditorOnScreen;
// The checks look for the field and the lines in the whole document, so an editor left open could
// be found in place of the next one.
afterEach(() => editor.close());

const open = async (blocks: NodeJson[], path = [0], offset = 0) => {
  editor = new EditorOnScreen(blocks);
  await editor.select(caretAt(path, offset));
};

test('after every key, text and caret on the screen are those of the document', async () => {
  await open([paragraph('')]);
  const keys = [
    'a',
    ' ',
    'b',
    '{Enter}',
    'c',
    'd',
    '{ArrowLeft}',
    'x',
    '{Home}',
    '{Backspace}',
    '{End}',
    '{ArrowRight}',
    'y',
  ];
  for (const key of keys) {
    await userEvent.keyboard(key);
    await editor.checkScreen();
  }
  // Home and Backspace join "cxd" to "a b". ArrowRight at the very end has nowhere to go, so the
  // "y" lands last.
  expect(editor.texts).toEqual(['a bcxdy']);
});

test('the same through keys in any order', async () => {
  await open([heading('title'), paragraph('one two', bullet('x')), divider, paragraph('end')], [1], 3);
  const keys = [
    ...[
      'a',
      'b',
      ' ',
      '-',
      '#',
      '*',
      '1',
      '.',
      '{Enter}',
      '{Backspace}',
      '{Delete}',
      '{Tab}',
      '{Home}',
      '{End}',
    ],
    ...['{Shift>}{Tab}{/Shift}', '{Control>}z{/Control}', '{Control>}y{/Control}', '{Control>}b{/Control}'],
    ...['Left', 'Right', 'Up', 'Down'].flatMap((way) => [
      `{Arrow${way}}`,
      `{Shift>}{Arrow${way}}{/Shift}`,
      `{Control>}{Arrow${way}}{/Control}`,
    ]),
  ];
  const pressed: string[] = [];
  const random = seeded();
  for (let step = 0; step < 100; step++) {
    const key = keys[Math.floor(random() * keys.length)]!;
    pressed.push(key);
    // The letters a and b are only marks in the list: one stands for two lines that arrive at
    // once, the other for Backspace on a soft keyboard. Neither is typed as a letter.
    if (key === 'a') await commit('lines\nof text');
    else if (key === 'b') await deleteBySoftKeyboard();
    else await userEvent.keyboard(key);
    await editor.checkScreen().catch((error) => {
      // Names the keys pressed so far, so that the steps to the failure can be played again; the
      // failed check goes along as the cause.
      throw new Error(`After ${pressed.join(' ')}`, { cause: error });
    });
  }
});

describe('a composed word arrives once and in place', () => {
  test.each([
    ['Japanese', ['に', 'にほ', 'にほん', '日本'], '日本'],
    ['Korean', ['ㅎ', '하', '한'], '한'],
    ['an accent', ['´'], 'é'],
    ['a word of a phone that composes all it types', ['h', 'he', 'hey'], 'hey '],
  ])('%s', async (_, steps, word) => {
    await open([paragraph('ab')], [0], 1);
    // Each step is the whole composed word so far and takes the place of the one before, so "に"
    // and "にほ" must not add up.
    for (const text of steps) {
      await compose(text);
      await editor.checkScreen();
    }
    await commit(word);
    await editor.checkScreen();
    expect(editor.texts).toEqual([`a${word}b`]);
    // A plain key afterwards shows that the composition is over and that the caret stands right
    // behind the word.
    await userEvent.keyboard('c');
    await editor.checkScreen();
    expect(editor.texts).toEqual([`a${word}cb`]);
  });

  test('in place of the one that a phone corrects', async () => {
    await open([paragraph('so teh cat')], [0], 6);
    // These are offsets in the field, which has a blank before the text: "teh" is at 3 to 6 in the
    // block and at 4 to 7 here.
    await compose('the', { replacementStart: 4, replacementEnd: 7 });
    await commit('the');
    await editor.checkScreen();
    expect(editor.texts).toEqual(['so the cat']);
  });

  test('in place of a selection over blocks', async () => {
    await open([paragraph('one'), paragraph('two', paragraph('kept'))]);
    await editor.select({ start: { path: [0], offset: 1 }, end: { path: [1], offset: 1 } });
    await compose('に');
    await compose('二');
    await commit('二');
    await editor.checkScreen();
    // The first composed text replaces "ne" and "t" and joins the blocks; the later ones replace
    // only the composed text. The child of the second block goes along to the joined one.
    expect(editor.blocks).toEqual([paragraph('o二wo', paragraph('kept'))]);
  });

  test('while something else selects another place, which is written in afterwards', async () => {
    await open([paragraph('one'), paragraph('two')], [0], 3);
    await compose('に');
    // Set directly on the state, not by a tap, so the composition in the field goes on.
    editor.state.selection = caretAt([1], 3);
    await compose('にほん');
    // The field stays with the first block until the word is done, although the selection is
    // already in the second.
    expect(editor.field.value).toBe(' oneにほん');
    await commit('日本');
    await editor.checkScreen();
    expect(editor.texts).toEqual(['one日本', 'two']);
    await userEvent.keyboard('x');
    expect(editor.texts).toEqual(['one日本', 'twox']);
  });

  test('while the block becomes another one, which takes it along', async () => {
    await open([paragraph('milk')], [0], 4);
    await compose('に');
    // The block is replaced while "に" is still being composed; the later forms of the word must
    // find their way to the new block.
    convertBlockTo(editor.state, 'todo_list', { attributes: { checked: false } });
    await compose('にほ');
    await commit('日本');
    await editor.checkScreen();
    expect(editor.blocks).toMatchObject([{ type: 'todo_list', data: { delta: [{ insert: 'milk日本' }] } }]);
  });

  test('and doesn’t keep Backspace from joining blocks when a phone has taken it up', async () => {
    await open([paragraph('abc'), paragraph('word')], [1]);
    // The phone takes up a word that is already there, at 1 to 5 behind the field's blank, without
    // changing it, and leaves the caret before it. The first Backspace then joins the blocks, and
    // the next two delete "c" and "b".
    await compose('word', { replacementStart: 1, replacementEnd: 5 }, 0);
    for (const text of ['abcword', 'abword', 'aword']) {
      await deleteBySoftKeyboard();
      await editor.checkScreen();
      expect(editor.texts).toEqual([text]);
    }
  });

  test('and is done when it is taken back: the next one begins anew', async () => {
    await open([paragraph('one ')], [0], 4);
    await compose('helo');
    // Called directly and not by a key, so the input method isn't told that its word is gone.
    undoCommand.handler(editor.state);
    await editor.checkScreen();
    expect(editor.texts).toEqual(['one ']);
    await compose('h');
    await commit('hello');
    await editor.checkScreen();
    expect(editor.texts).toEqual(['one hello']);
  });

  test('and is done when the user goes on elsewhere', async () => {
    await open([paragraph('one'), paragraph('two')], [0], 3);
    await compose('hey');
    // One pixel into the word puts the caret before its first letter, hence "xtwo". The composed
    // "hey" stays where it was.
    await userEvent.click(page.getByText('two'), { position: { x: 1, y: 5 } });
    await userEvent.keyboard('x');
    await editor.checkScreen();
    expect(editor.texts).toEqual(['onehey', 'xtwo']);
  });

  test.each([
    ['line', [1], ['onehey', 'txwo']],
    ['place in its line', [0], ['oxnehey', 'two']],
  ])('also in Safari, which ends it only after somebody has gone to another %s', async (_, path, texts) => {
    await open([paragraph('one'), paragraph('two')], [0], 3);
    const { field } = editor;
    const word = { data: 'hey', isComposing: true };
    field.dispatchEvent(new CompositionEvent('compositionstart'));
    // The events are played by hand here. Offset 4 is the end of " one", so the word takes 4 to 7.
    field.setRangeText('hey', 4, 4, 'end');
    field.dispatchEvent(new InputEvent('input', { ...word, inputType: 'insertCompositionText' }));
    await editor.select(caretAt(path, 1));
    // It puts the word there once more, and the caret behind it.
    expect(field.value).toBe(' onehey');
    field.setSelectionRange(7, 7);
    field.dispatchEvent(new InputEvent('input', { ...word, inputType: 'insertFromComposition' }));
    await nextFrame();
    field.dispatchEvent(new CompositionEvent('compositionend', word));
    await editor.checkScreen();
    await userEvent.keyboard('x');
    await editor.checkScreen();
    // The word is there once in its old place, even though it was reported a second time after the
    // caret had gone, and "x" lands at the newly chosen offset 1.
    expect(editor.texts).toEqual(texts);
  });
});

const caretLeft = () => document.querySelector('[class*="_caret_"]')!.getBoundingClientRect().left;

test('in a text that runs to the left arrow keys follow what is seen, and Home leads to its start', async () => {
  await open([paragraph('שלום')], [0], 1);
  await editor.checkScreen();
  // Offsets grow towards the left here, so ArrowLeft goes from 1 to 2. Home leads to offset 0 at
  // the right edge, and End to 4 at the left.
  for (const [key, offset] of [
    ['{ArrowLeft}', 2],
    ['{ArrowLeft}', 3],
    ['{ArrowRight}', 2],
    ['{Home}', 0],
    ['{End}', 4],
  ] as const) {
    const before = caretLeft();
    await userEvent.keyboard(key);
    await editor.checkScreen();
    expect(editor.state.selection).toEqual(caretAt([0], offset));
    expect(caretLeft() < before).toBe(/Left|End/.test(key));
  }
});

test.each([
  ['ltr', 'see שלום now', '{ArrowRight}'],
  ['rtl', 'שלום hello עולם', '{ArrowLeft}'],
])('and letter by letter in a %s text that runs both ways', async (textDirection, text, key) => {
  await open([
    { type: 'paragraph', data: { delta: [{ insert: text }], textDirection } },
    { type: 'paragraph', data: { delta: [{ insert: 'next' }], textDirection } },
  ]);
  await nextFrame();
  const offsets = [0];
  // Presses one key as many times as the text has letters, which with the first place makes length
  // + 1 offsets: 13 for the 12 letters of the first text.
  for (let x = caretLeft(); offsets.length <= text.length; ) {
    await userEvent.keyboard(key);
    await nextFrame();
    const now = caretLeft();
    // The caret must move the same way on the screen with each press, also inside the word that
    // runs against the line.
    expect(now > x).toBe(textDirection === 'ltr');
    x = now;
    offsets.push(editor.state.selection!.start.offset);
  }
  // Within that word the offsets come in another order than on the screen, so they are sorted
  // first. Equality then means that no place was left out and none was visited twice.
  expect(offsets.sort((a, b) => a - b)).toEqual(
    Array.from({ length: text.length + 1 }, (_, offset) => offset),
  );
  // From the last place on the line the same key leads on to the start of the next block.
  await userEvent.keyboard(key);
  expect(editor.state.selection).toEqual(caretAt([1]));
});

test('an emoji of several parts goes in one step', async () => {
  const [family, waving] = ['👨‍👩‍👧', '👋🏽'];
  await open([paragraph(`a${family}${waving}`)], [0], 1);
  await userEvent.keyboard('{ArrowRight}');
  // The family is 8 UTF-16 units long, three emojis of two each and two joiners, and the caret
  // must not stop between them.
  expect(editor.state.selection).toEqual(caretAt([0], 1 + family.length));
  await userEvent.keyboard('{Delete}');
  await editor.checkScreen();
  expect(editor.texts).toEqual([`a${family}`]);
  await userEvent.keyboard('{Backspace}');
  await editor.checkScreen();
  expect(editor.texts).toEqual(['a']);
});

test('a letter typed over three blocks leaves one, and the children that were not selected', async () => {
  await open([paragraph('one'), heading('two'), paragraph('three', paragraph('kept'))]);
  await editor.select({ start: { path: [0], offset: 2 }, end: { path: [2], offset: 3 } });
  await userEvent.keyboard('x');
  await editor.checkScreen();
  // "on" from the first block and "ee" from the third remain around the letter.
  expect(editor.blocks).toEqual([paragraph('onxee', paragraph('kept'))]);
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(editor.texts).toEqual(['one', 'two', 'three', 'kept']);
});

test('the soft keyboard’s Enter goes on with a list, and its Backspace takes a selection away', async () => {
  await open([bullet('one'), paragraph('two')], [0], 3);
  await commit('\n');
  await commit('x');
  await editor.checkScreen();
  expect(editor.blocks).toEqual([bullet('one'), bullet('x'), paragraph('two')]);
  await editor.select({ start: { path: [0], offset: 2 }, end: { path: [2], offset: 1 } });
  await deleteBySoftKeyboard();
  await editor.checkScreen();
  // "on" and "wo" are joined in the first block, which stays a bullet; the item between them is
  // gone.
  expect(editor.blocks).toEqual([bullet('onwo')]);
});

test('letters typed without pause while a block is added are all there', async () => {
  editor = new EditorOnScreen([paragraph('')], {
    // A page always ends with an empty line.
    completeEdit: (followUp) => {
      const { root } = followUp.document;
      if (root.children.at(-1)?.delta?.length !== 0)
        followUp.insertNode([root.children.length], paragraphNode());
    },
  });
  await editor.select(caretAt([0]));
  const text = 'The quick brown fox jumps over the lazy dog';
  // Sent in one go, with no check of the screen between the letters that would give the editor
  // time to catch up.
  await userEvent.keyboard(`${text}{Enter}${text}`);
  await editor.checkScreen();
  expect(editor.texts).toEqual([text, text, '']);
});

test('lines that come at once become paragraphs, before the text and the children behind the caret', async () => {
  await open([heading('ab')], [0], 1);
  await commit('1\n2\n3');
  await editor.checkScreen();
  // Only the first line stays a heading. The "b" behind the caret moves to the end of the last
  // line, and the caret stands before it.
  expect(editor.blocks).toEqual([heading('a1'), paragraph('2'), paragraph('3b')]);
  expect(editor.state.selection).toEqual(caretAt([2], 1));
});

describe('a keyboard that composes makes the same of signs', () => {
  const link = { insert: 'b', attributes: { href: 'c.org' } };
  const italic = { insert: 'word', attributes: { italic: true } };
  const lineOf = (...delta: object[]) => ({ type: 'paragraph', data: { delta } });

  // The steps are what the keyboard holds as its composed word. In the last row it holds a dash
  // and a hyphen, "—-", which must still count as three hyphens and make a divider, with the
  // typing going on in a paragraph below.
  test.each<[string, string[], NodeJson[]]>([
    ['the last one within the word', ['*', '*wo', '*word', '*word*'], [lineOf(italic, { insert: ' x' })]],
    ['a link', ['[b', '[b](c', '[b](c.org', '[b](c.org)'], [lineOf(link, { insert: ' x' })]],
    ['two hyphens as one dash', ['-', '—'], [paragraph('— x')]],
    ['three of them', ['-', '—', '—-'], [divider, paragraph(' x')]],
  ])('%s', async (_, steps, after) => {
    await open([paragraph('')]);
    for (const word of steps) await compose(word);
    await commit(steps.at(-1)!);
    // Typed as plain keys after the word is done, to show that neither the blank nor the "x" takes
    // over the style or the link.
    for (const letter of ' x') await userEvent.keyboard(letter);
    await editor.checkScreen();
    expect(editor.blocks).toEqual(after);
  });

  test('two hyphens that join words, once the next word begins', async () => {
    await open([paragraph('')]);
    await commit('wait--');
    // Replacing the committed hyphens shortens the text before this word from 6 letters to 5, and
    // the forms of the word must still land right behind the dash.
    for (const word of ['w', 'wh', 'what']) await compose(word);
    await commit('what');
    for (const letter of ' x') await userEvent.keyboard(letter);
    await editor.checkScreen();
    expect(editor.texts).toEqual(['wait—what x']);
  });

  test('the last one with the blank behind it', async () => {
    await open([paragraph('')]);
    await commit('*');
    await compose('word');
    await commit('word');
    // The asterisk completes the pair around "word" and goes, while the blank that came with it
    // stays, outside the italics.
    await commit('* ');
    await userEvent.keyboard('x');
    await editor.checkScreen();
    expect(editor.blocks).toEqual([lineOf(italic, { insert: ' x' })]);
  });
});
