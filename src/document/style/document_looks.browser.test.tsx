/*
 * Draws stored blocks in a real browser with the document's own block builders and style, then
 * checks what people see and touch. A test hands block JSON to `show`, which puts the running
 * editor into the shared `editor` variable, and afterwards reads computed styles, boxes on the
 * screen or the editor's state. After a test the spied functions are put back and that editor is
 * closed.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, selectionIn } from '~/editor/core/selection.ts';
import { finger, nextFrame, pass, showEditor, stopTime } from '~/editor/services/testing/show_editor.tsx';
import { blockWith } from '~/editor/services/testing/stored_blocks.ts';
import type { DocumentAppearance } from '~/settings/document_appearance.ts';
import { centreOf } from '~/ui_kit/stack/pointer_in_test.ts';
import { blockComponentBuilderMap } from '../blocks/block_component_builder_map.ts';
import { customizeEditorStyle } from './editor_style_customizer.ts';

/**
 * Each test calls `show` once: a second call would replace this value and leave the first editor
 * open.
 */
let editor: ReturnType<typeof showEditor>;
afterEach(() => {
  vi.restoreAllMocks();
  editor.close();
});

/**
 * `appearance` is laid over 16px Poppins, so a test names only the setting that it is about.
 */
function show(blocks: readonly NodeJson[], appearance: Partial<DocumentAppearance> = {}) {
  editor = showEditor(blocks, {
    blockComponentBuilders: blockComponentBuilderMap,
    editorStyle: customizeEditorStyle({ fontSize: 16, fontFamily: 'Poppins', ...appearance }),
  });
}

/**
 * `element()` fails when several elements match, so the text has to match exactly and stand in the
 * document once.
 */
const styleOf = (text: string) => getComputedStyle(page.getByText(text, { exact: true }).element());

test('headings grow with the size that the person has chosen', () => {
  const levels = [1, 2, 3, 4, 5, 6, 7];
  show(
    levels.map((level) => blockWith('heading', `Level ${level}`, { level })),
    { fontSize: 20 },
  );
  // With 20px chosen, level 1 is 16px larger and level 5 is 2px larger. Levels 6 and 7 have the
  // size of the text itself.
  expect(levels.map((level) => styleOf(`Level ${level}`).fontSize)).toEqual(
    [36, 32, 28, 24, 22, 20, 20].map((size) => `${size}px`),
  );
});

test('a font that nobody knows leaves the words in the usual one', () => {
  show([blockWith('paragraph', 'Words', {})], { fontFamily: 'Nobody’s "font' });
  // The quotation mark inside the name has to come out escaped. Otherwise it would end the CSS
  // string early and the whole declaration, Poppins included, would be dropped.
  expect(styleOf('Words').fontFamily).toMatch(/"Nobody’s \\"font", Poppins/);
});

test.each([
  ['an unknown type', { type: 'poem', data: { verses: 3 } }],
  ['a heading without a level', blockWith('heading', 'Plan', { level: '2' })],
])('%s is said to be not supported, stays as it is, and can be copied', async (_, block) => {
  show([block]);
  const copied = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  await userEvent.click(page.getByRole('button', { name: /can't show this block/ }));
  // Compares with the node as the document holds it after the click, so the copy has to carry its
  // type and data unchanged.
  expect(JSON.parse(copied.mock.lastCall![0])).toEqual(editor.state.document.root.toJson().children![0]);
});

test.each(['paragraph', 'heading'])('no letter of a %s reaches over the lines around it', async (type) => {
  const attributes = { font_size: 2000, font_color: '0x00000000', href: 'example.com' };
  const huge = { type, data: { level: 1, delta: [{ insert: 'x', attributes }] } };
  const line = blockWith('paragraph', 'Words', {});
  show([line, huge, line]);
  // Both ordinary lines say "Words", so this finds the one above the huge letter and the one below
  // it, in that order.
  const [before, after] = page
    .getByText('Words')
    .elements()
    .map((element) => element.getBoundingClientRect());
  const letter = page.getByRole('link', { name: 'x' }).element().getBoundingClientRect();
  expect(letter.top).toBeGreaterThanOrEqual(before!.bottom);
  expect(letter.bottom).toBeLessThanOrEqual(after!.top);
  // A letter drawn at the stored 2000px could not fit into this gap, so the size must have been
  // limited.
  expect(after!.top - before!.bottom).toBeLessThan(200);
});

const marked = (text: string, attributes: object): NodeJson => ({
  type: 'paragraph',
  data: { delta: [{ insert: text, attributes }] },
});

test('coloured words can be read, whatever their colour was made for', () => {
  show([
    marked('on dark blue', { bg_color: '0xff003366' }),
    marked('on yellow', { bg_color: '0xffffff99' }),
    marked('dark blue on it', { bg_color: '0xff003366', font_color: '0xff002244' }),
    marked('chosen', { bg_color: '0xffffe088', font_color: '0xffdb3636' }),
  ]);
  // The first two have no colour of their own and get light ink on dark, dark ink on light. The
  // third asks for 0x002244, whose green is 34 and blue 68: the pattern wants green from 100 to
  // 199, so it must come out lighter. The last is readable and stays 0xdb3636, which is 219, 54,
  // 54.
  expect(
    ['on dark blue', 'on yellow', 'dark blue on it', 'chosen'].map((text) => styleOf(text).color),
  ).toEqual([
    'rgb(243, 243, 248)',
    'rgb(31, 35, 41)',
    expect.stringMatching(/^rgb\(\d+, 1\d\d, 1/),
    'rgb(219, 54, 54)',
  ]);
});

test('a coloured item of a list stands in one line with its sign, which answers a finger beside it', async () => {
  await page.viewport(390, 844);
  show([
    blockWith('paragraph', '', {}),
    blockWith('todo_list', 'Buy leaves', { checked: false, bgColor: '0xff003366' }),
  ]);
  const box = page.getByRole('checkbox').element().getBoundingClientRect();
  const words = page.getByText('Buy leaves').element().getBoundingClientRect();
  // Two boxes share a line when each begins above the other's end, which these two checks ask in
  // turn.
  expect(box.top).toBeLessThan(words.bottom);
  expect(words.top).toBeLessThan(box.bottom);
  expect(styleOf('Buy leaves').color).toBe('rgb(243, 243, 248)');
  // The point lies 8px above the box, so only a touch area larger than the box itself can answer
  // there.
  await expect.poll(() => document.elementFromPoint(box.right - 42, box.top - 8)?.role).toBe('checkbox');
});

test('a formula runs from left to right among words that run to the left', async () => {
  show([
    blockWith('paragraph', 'שלום', {
      delta: [{ insert: 'שלום ' }, { insert: '$', attributes: { formula: 'a-b' } }],
    }),
  ]);
  const letters = () =>
    [...document.querySelectorAll('.mathnormal')].map((letter) => letter.getBoundingClientRect().left);
  // The selector finds the letters a and b but not the minus sign, hence two. The count is asked
  // for again until the formula has been drawn.
  await expect.poll(() => letters().length).toBe(2);
  expect(letters()[0]).toBeLessThan(letters()[1]!);
});

/**
 * "the " fills offsets 0 to 4, so the link's word runs from 4 to 8.
 */
const withLink: NodeJson = {
  type: 'paragraph',
  data: { delta: [{ insert: 'the ' }, { insert: 'plan', attributes: { href: 'example.com' } }] },
};

test('a link in underlined and struck words has all of their lines', () => {
  show([marked('plan', { underline: true, strikethrough: true, href: 'example.com' })]);
  // A second `text-decoration` on an element replaces the first, so both lines have to arrive in
  // one value.
  expect(styleOf('plan').textDecorationLine).toBe('underline line-through');
});

test('a link opens for those who read', async () => {
  const opened = vi.spyOn(window, 'open').mockReturnValue(null);
  show([withLink]);
  await userEvent.click(page.getByRole('link', { name: 'plan' }));
  expect(opened).toHaveBeenCalledWith('http://example.com/', '_blank', 'noreferrer');
  // The tap went to the link alone and set no caret.
  expect(editor.state.selection).toBeNull();
});

test('two taps on a link select its word, as in any text that one writes in', async () => {
  stopTime();
  show([withLink]);
  // A caret in the block makes this the case of someone who writes. The frame that follows lets
  // the link be drawn for it.
  editor.state.selection = caretAt([0]);
  await nextFrame();
  await finger.tap(centreOf(page.getByText('plan').element()), [0, 100]);
  await pass(300);
  // `restoreAllMocks` leaves fake timers in place, so the clock is set going again here.
  vi.useRealTimers();
  expect(editor.state.selection).toEqual(selectionIn([0], 4, 8));
});
