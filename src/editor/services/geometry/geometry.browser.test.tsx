/*
 * Measures laid-out text by opening an editor with stored blocks and holding the answers of its
 * geometry against each other: a caret's box becomes a tap, a typed letter's box is compared with
 * the caret, selection boxes with the carets at their ends. Most expectations are therefore
 * offsets or relations between boxes, because fonts and line breaks decide the exact pixels. Each
 * test puts its editor into the shared `editor`, which is closed afterwards. Tests that edit wait
 * for the next frame before they measure again.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { createTransaction } from '~/editor/core/editor_state.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { position, selectionIn } from '~/editor/core/selection.ts';
import { TextAtom } from '../blocks/editor_rich_text.tsx';
import { standardEditorStyle } from '../blocks/editor_style.ts';
import { nextFrame, showEditor } from '../testing/show_editor.tsx';
import { block, blockWith, bullet, divider } from '../testing/stored_blocks.ts';

/**
 * Shared so that the hook below can close it. A test has to assign its own editor, or the hook
 * would get the previous one again.
 */
let editor: ReturnType<typeof showEditor>;
afterEach(() => editor.close());

const paragraph = (text: string, attributes = {}) => blockWith('paragraph', text, attributes);
const rich = (...delta: object[]): NodeJson => ({ type: 'paragraph', data: { delta } });

/**
 * A caret's box has no width, so its left edge is the caret itself, and half the height keeps the
 * tap clear of the lines above and below.
 */
const middleOf = ({ left, top, height }: DOMRect) => ({ x: left, y: top + height / 2 });

describe('a tap where the caret stands gives the caret’s place again', () => {
  const long = 'The van comes on Friday at eight. Mira has the new keys, Jonas the ladder, and all is well.';
  test.each<[string, NodeJson]>([
    ['words over several lines', paragraph(long)],
    ['one word as long as the page', paragraph('a'.repeat(100))],
    ['Japanese, broken anywhere', paragraph('日本語の文章はどこでも改行できます。'.repeat(4))],
    ['Hebrew', paragraph('שלום לכולם וברוכים הבאים אל הדף הזה של המעבר שלנו', { textDirection: 'auto' })],
    ['English in Hebrew', paragraph('שלום hello עולם 123 אבג', { textDirection: 'auto' })],
    ['Hebrew in English', paragraph('abc שלום def')],
    ['both over several lines', paragraph('שלום hello wide world עולם '.repeat(8))],
    [
      'a line that begins and ends with the other one',
      paragraph('hello עולם hello', { textDirection: 'rtl' }),
    ],
    ['emoji of several parts', paragraph('a👩‍👩‍👧‍👦b🇮🇱c👍🏽')],
    ['line breaks, also at the end', paragraph('one\n\ntwo\n')],
    [
      'different sizes',
      rich({ insert: 'small ' }, { insert: 'LARGE', attributes: { font_size: 40 } }, { insert: ` ${long}` }),
    ],
    ['nothing', paragraph('')],
    ['a list item', bullet('Long table under the window')],
    ['in the middle', paragraph('a few words', { align: 'center' })],
  ])('%s', (_, stored) => {
    editor = showEditor([stored]);
    const text = editor.state.document.root.childAt(0)!.delta!.toPlainText();
    const characters = new Intl.Segmenter().segment(text);
    // A caret stands only between whole graphemes, so offsets inside one are left out. In the
    // emoji case the family takes 11 code units, which gives the places 0, 1, 12, 13, 17, 18 and
    // 22. The text's length is added because no grapheme begins there.
    const places = [...[...characters].map(({ index }) => index), text.length];
    const found = places.map(
      (offset) =>
        editor.geometry.positionAt(middleOf(editor.geometry.caretRect(position([0], offset))!))!.offset,
    );
    expect(found).toEqual(places);
  });
});

test.each([
  ['اتصل |Anna Schmidt غدا', 'ب'],
  ['اتصل Anna Schmidt| غدا', 'ب'],
  ['|Anna غدا', 'ب'],
  ['غدا Anna|', 'ب'],
  ['Call |العميل today', 'x'],
  ['Call العميل| today', 'x'],
  ['|العميل today', 'x'],
  ['Call العميل|', 'x'],
])(
  'a letter goes where the caret stands, also beside a word that runs the other way: %s',
  async (text, letter) => {
    // The typed letter also tells the paragraph's direction: a Latin one stands for a
    // left-to-right block, an Arabic one for right-to-left.
    const textDirection = letter === 'x' ? 'ltr' : 'rtl';
    // The bar marks the caret and is taken out before the text is shown, so its index is already
    // the offset in the shown text: 5 for the word after "Call ".
    const offset = text.indexOf('|');
    editor = showEditor([paragraph(text.replace('|', ''), { textDirection })]);
    // Taken before the edit, since the letter changes the layout.
    const caret = editor.geometry.caretRect(position([0], offset))!.left;
    const transaction = createTransaction(editor.state);
    transaction.insertText(editor.state.getNodeAtPath([0])!, offset, letter);
    editor.state.apply(transaction);
    await nextFrame();
    const [typed] = editor.geometry.selectionRects(selectionIn([0], offset, offset + 1));
    // A letter begins at its left edge when it runs to the right and at its right edge when it
    // runs to the left. That edge has to be where the caret was.
    expect(Math.abs((letter === 'x' ? typed!.left : typed!.right) - caret)).toBeLessThan(3);
  },
);

test('the caret stays at the word that one writes, whichever way that runs', async () => {
  editor = showEditor([paragraph('اتصل ', { textDirection: 'rtl' })]);
  const { state, geometry } = editor;
  for (const letter of 'Anna') {
    const transaction = createTransaction(state);
    // The length before the insertion is the new letter's offset. The node is looked up anew in
    // each round because the text grows.
    const { length } = state.getNodeAtPath([0])!.delta!;
    transaction.insertText(state.getNodeAtPath([0])!, length, letter);
    state.apply(transaction);
    await nextFrame();
    const [typed] = geometry.selectionRects(selectionIn([0], length, length + 1));
    // The selection's own `start` object has to be passed: `caretRect` recognises the written
    // place by identity, and an equal copy would count as one where nobody writes. Latin letters
    // run to the right even in this block, so the caret belongs at the letter's right edge.
    expect(Math.abs(geometry.caretRect(state.selection!.start)!.left - typed!.right)).toBeLessThan(2);
  }
});

test('what stands in place of a few letters is passed in one step', () => {
  const mention = { insert: '$$$', attributes: { mention: { page: 'plan' } } };
  editor = showEditor([rich({ insert: 'see ' }, mention, { insert: ' soon' })], {
    editorStyle: {
      ...standardEditorStyle,
      textSpanDecorator: ({ insert }) =>
        insert.attributes?.mention ? <TextAtom length={3}>The floor plan</TextAtom> : undefined,
    },
  });
  const caretLeft = (offset: number) => editor.geometry.caretRect(position([0], offset))!.left;
  expect(document.querySelector('article')!.textContent).toBe('see The floor plan soon');
  // The mention fills offsets 4 to 7. This width also makes the taps below clear, as 10 pixels
  // inside either end is then much nearer to that end.
  expect(caretLeft(7) - caretLeft(4)).toBeGreaterThan(60);
  const { top, height } = editor.geometry.caretRect(position([0], 0))!;
  const tapped = (x: number) => editor.geometry.positionAt({ x, y: top + height / 2 })!.offset;
  expect([tapped(caretLeft(4) + 10), tapped(caretLeft(7) - 10)]).toEqual([4, 7]);
});

test('a tap beside the text goes to the nearest line, a block’s own or that of one inside it', () => {
  editor = showEditor([
    paragraph('first'),
    bullet('outer', bullet('inner', bullet('innermost')), bullet('second')),
    paragraph('last'),
  ]);
  const { geometry } = editor;
  const middle = (path: number[]) => middleOf(geometry.caretRect(position(path))!).y;
  const tapped = (x: number, y: number) => geometry.positionAt({ x, y });
  // Beyond the right end of "outer" the tap lands on offset 5, its length. The nested items lie
  // lower, so the block's own text wins over them.
  expect(tapped(370, middle([1]))).toEqual(position([1], 5));
  expect(tapped(2, middle([1, 0]))).toEqual(position([1, 0], 0));
  expect(tapped(2, middle([1, 0, 0]))).toEqual(position([1, 0, 0], 0));
  expect(tapped(370, middle([1, 1]))).toEqual(position([1, 1], 6));
  expect(tapped(100, 700)).toEqual(position([2], 4));
  // No element is found outside of the window, so the search starts at the root and takes the
  // nearest block.
  expect(tapped(-50, -50)).toEqual(position([0], 0));
});

test('a selection covers whole lines without gaps, only what is selected, and pictures', () => {
  editor = showEditor([paragraph('word '.repeat(20)), divider, paragraph(''), paragraph('end')]);
  const rects = editor.geometry.selectionRects({ start: position([0], 5), end: position([3], 1) });
  const [first, second, third] = rects;
  const [line, end] = [
    editor.geometry.caretRect(position([0], 5))!,
    editor.geometry.caretRect(position([3], 1))!,
  ];
  expect(first!.left).toBeCloseTo(line.left, 1);
  expect(second!.top).toBeCloseTo(first!.bottom);
  expect(third!.top).toBeCloseTo(second!.bottom);
  // The empty paragraph between the divider and the last one adds no box, so the final two are the
  // divider's and the one for the "e" of "end".
  const [picture, last] = rects.slice(-2);
  expect(picture!.width).toBeGreaterThan(300);
  expect(last!.right).toBeCloseTo(end.left, 1);
});

test.each([
  ['above what is in sight', 3, 5, []],
  ['from above into it', 3, 100, ['99', '100']],
  ['all around it', 3, 190, ['99', '100', '101']],
  ['from it to below', 101, 190, ['101']],
  ['below it', 170, 180, []],
])('a selection %s covers only what is selected there', (_, first, last, covered) => {
  editor = showEditor(Array.from({ length: 200 }, (_, index) => paragraph(`line ${index}`)));
  const { geometry, scroll, state } = editor;
  // With block 100 in the middle of the window, its neighbours 99 and 101 are in sight as well.
  // Those three are probed, while the selections begin or end far away from them or right among
  // them.
  scroll.jumpToBlock(state.document.root.childAt(100)!, 0.5);
  const rects = geometry.selectionRects({ start: position([first]), end: position([last], 6) });
  // Offset 2 lies inside "line", well before the selection's end at offset 6, so a block that is
  // only partly selected still counts as covered.
  const isCovered = (index: number) => {
    const { x, y } = middleOf(geometry.caretRect(position([index], 2))!);
    return rects.some((box) => box.left <= x && x < box.right && box.top <= y && y < box.bottom);
  };
  expect([99, 100, 101].filter(isCovered).map(String)).toEqual(covered);
});

test('lines are those on the screen: within a block, into the next one and back', () => {
  editor = showEditor([paragraph('word '.repeat(20)), block('quote', 'short'), divider, paragraph('last')]);
  const { geometry } = editor;
  const line = geometry.lineAround(position([0], 3))!;
  expect(line.start.offset).toBe(0);
  expect(line.end.offset).toBeGreaterThan(20);

  const down = [position([0], 3)];
  for (let next = geometry.besideLine(down[0]!, 'down'); next; next = geometry.besideLine(next, 'down')) {
    // Ends the loop with a failure if moving down ever goes round in circles instead of reaching
    // null below the last line.
    expect(down.length).toBeLessThan(10);
    down.push(next);
  }
  // The first paragraph is broken into at least three lines, and the caret stops on each before it
  // leaves the block.
  expect(down.filter(({ path }) => path[0] === 0).length).toBeGreaterThan(2);
  // The divider has no text but is a stop of its own, at offset 0.
  expect(down.slice(-3).map(({ path }) => path)).toEqual([[1], [2], [3]]);

  // Going up enters the paragraph at its last line, the one that holds the end of the text at
  // offset 100, and not at its first.
  const up = geometry.besideLine(position([1], 2), 'up')!;
  expect(geometry.caretRect(up)!.bottom).toBeCloseTo(
    geometry.caretRect(position([0], 'word '.repeat(20).length))!.bottom,
  );
});
