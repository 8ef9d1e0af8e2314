/*
 * Draws real editors in a browser and checks what people and screen readers get: roles, unknown
 * blocks, how little is redrawn, long pages, and the side on which text stands. The tests share
 * one `editor` variable, which each of them fills through `showEditor` and which is closed after
 * each test. Edits go through transactions on the editor's state, and the page is then measured
 * after a frame or polled until it agrees. Much is read from the whole `document`, so a test that
 * opens a second editor closes the first one before.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { seeded } from '~/base/testing/chance.ts';
import { blockComponentBuilderMap } from '~/document/blocks/block_component_builder_map.ts';
import { Delta } from '~/editor/core/delta.ts';
import { EditorLog, editorLogLevels } from '~/editor/core/editor_log.ts';
import { createTransaction } from '~/editor/core/editor_state.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { nextFrame, showEditor } from '../testing/show_editor.tsx';
import { block, blockWith, bullet, heading, table } from '../testing/stored_blocks.ts';
import { errorBlockComponentBuilderKey } from './block_component_renderer.tsx';

let editor: ReturnType<typeof showEditor>;
// Closes only the editor opened last; whoever assigns `editor` again must close the earlier one.
afterEach(() => editor.close());

/**
 * Puts the text in front of what the block holds: 'x' typed into 'item' gives 'xitem'. It doesn't
 * wait for the drawing, so callers wait for a frame or poll.
 */
const type = (path: number[], text: string) => {
  const transaction = createTransaction(editor.state);
  transaction.insertText(editor.state.getNodeAtPath(path)!, 0, text);
  editor.state.apply(transaction);
};

test('a screen reader finds the page by its name, with headings, to-dos and readable bullets', async () => {
  editor = showEditor([
    heading('Moving day'),
    blockWith('todo_list', 'Label the crates', { checked: true }),
    bullet('North'),
  ]);
  await expect.element(page.getByRole('article', { name: 'Studio move' })).toBeVisible();
  await expect.element(page.getByRole('heading', { name: 'Moving day', level: 1 })).toBeVisible();
  await expect.element(page.getByRole('checkbox', { name: 'Label the crates', checked: true })).toBeVisible();
  await expect.element(page.getByRole('img', { name: '•' })).toBeVisible();
});

// Three of these have a type that the app knows, but lack data or hold children they can't have.
// `builderOf` asks for the node and not just for its type, so these too must end at the error
// builder.
test.each<[string, NodeJson]>([
  ['a heading with children', { ...heading('a'), children: [block('paragraph', 'b')] }],
  ['a heading without a level', block('heading', 'a')],
  ['a to-do that is neither done nor open', block('todo_list', 'a')],
  ['an unknown block', { type: 'hologram' }],
])('%s is shown as the app shows what it doesn’t know', (_, stored) => {
  editor = showEditor([stored], { blockComponentBuilders: {} });
  expect(document.querySelector('article')!.textContent).toBe('placeholder');
  editor.close();
  const blockComponentBuilders = {
    ...blockComponentBuilderMap,
    // Stands after the spread, so that it replaces an error builder that the map may bring along.
    [errorBlockComponentBuilderKey]: () => 'unknown',
  };
  editor = showEditor([stored], { blockComponentBuilders });
  expect(document.querySelector('article')!.textContent).toBe('unknown');
});

test('a key draws one block anew, and so does a line more in a long list', async () => {
  editor = showEditor(Array.from({ length: 60 }, () => block('numbered_list', 'item')));
  // Lets the first drawing pass before the log is listened to; otherwise its 60 items would be
  // counted.
  await nextFrame();
  const drawn: string[] = [];
  EditorLog.threshold = editorLogLevels.fine;
  EditorLog.output = ({ text }) => text.startsWith('node is rebuilding') && drawn.push(text);
  try {
    type([3], 'x');
    await nextFrame();
    expect(new Set(drawn)).toEqual(new Set(['node is rebuilding...: type: numbered_list ']));
    expect(drawn.length).toBeLessThanOrEqual(2); // strict mode draws twice
    // Empties the same array, since the log's output still pushes into it.
    drawn.length = 0;
    const transaction = createTransaction(editor.state);
    // The paragraph cuts the list in two. The 59 items behind it change their numbers from 2–60 to
    // 1–59, yet hardly anything may be logged as rebuilt. The 'x' typed at index 3 now shows in
    // the item numbered 3.
    transaction.insertNode([1], paragraphNode({ text: 'between' }));
    editor.state.apply(transaction);
    await nextFrame();
    expect(drawn.length).toBeLessThanOrEqual(4); // the page and the new block
    expect(document.querySelector('article')!.textContent).toMatch(/^1\.itembetween1\.item2\.item3\.xitem/);
  } finally {
    // The log is shared by all editors, so it is set back even when an expectation fails.
    EditorLog.threshold = editorLogLevels.info;
    EditorLog.output = null;
  }
});

describe('a long page', () => {
  const long = Array.from({ length: 3000 }, (_, index) => block('paragraph', `line ${index}`));

  test('is drawn where one goes, and little by little everywhere', async () => {
    editor = showEditor(long);
    const { children } = editor.state.document.root;
    expect(document.querySelector('article')!.textContent).not.toContain('line 2500');
    await editor.state.updateSelectionWithReason(caretAt([2500], 4), { reason: 'uiEvent' });
    // While no range is known the 0 fails the comparison, and the poll goes on.
    await expect.poll(() => editor.scroll.visibleRange?.first ?? 0).toBeGreaterThan(2400);
    expect(editor.scroll.visibleRange!.last).toBeGreaterThanOrEqual(2500);
    // The texts are compared as one string, so a block that is missing, drawn twice or out of
    // order fails the test, too.
    const textOfPage = () => document.querySelector('article')!.textContent;
    await expect
      .poll(textOfPage, { timeout: 150_000 })
      .toBe(children.map((node) => node.delta!.toPlainText()).join(''));
  });

  test('stays in sight when a line more divides it anew, however high its blocks are', async () => {
    // Each of the 49 blocks is 21 lines high. With 'the end' there are 50, and the insertion at
    // [50] below adds the 51st.
    const high = Array.from({ length: 49 }, (_, index) => block('paragraph', `${index}${'\n'.repeat(20)}`));
    editor = showEditor([...high, block('paragraph', 'the end')]);
    const isInSight = () => {
      const end = page.getByText('the end', { exact: true }).element();
      const { top } = end.getBoundingClientRect();
      // A position alone is not enough: an element inside a skipped section has one as well, so
      // the browser is asked whether its content is really shown.
      return top > 0 && top < innerHeight && end.checkVisibility({ contentVisibilityAuto: true });
    };
    await expect
      .poll(() => {
        // Jumps again at every try, because the heights of sections are mere guesses until they
        // have been laid out, and the end moves meanwhile.
        editor.scroll.jumpTo(100_000);
        return isInSight();
      })
      .toBe(true);
    const transaction = createTransaction(editor.state);
    transaction.insertNode([50], paragraphNode({ text: 'one more' }));
    editor.state.apply(transaction);
    // Looks after each frame without jumping again, so that even a short leap out of sight is
    // caught.
    for (let frame = 0; frame < 5; frame++) {
      await nextFrame();
      expect(isInSight()).toBe(true);
    }
  });

  test('shows what is scrolled to', async () => {
    editor = showEditor(long);
    editor.scroll.jumpTo(60_000);
    const center = () => document.elementFromPoint(100, 400)!.textContent;
    // Only a single drawn line matches; a gap has no such text, and a whole section would hold
    // many lines.
    await expect.poll(center).toMatch(/^line \d+$/);
  });
});

test('an empty to-do says what it is', async () => {
  editor = showEditor([block('paragraph', ''), blockWith('todo_list', '', { checked: false })]);
  await expect.element(page.getByText('To-do')).toBeVisible();
  type([1], 'x');
  await expect.element(page.getByText('To-do')).not.toBeInTheDocument();
});

test('the children of a block that turns to the left stand in from the right', async () => {
  const auto = (text: string, ...children: NodeJson[]) =>
    blockWith('bulleted_list', text, { textDirection: 'auto' }, ...children);
  editor = showEditor([auto('outer', auto('inner'))]);
  const inner = () => editor.geometry.caretRect({ path: [0, 0], offset: 0 })!.left;
  expect(inner()).toBeLessThan(100);
  // Hebrew letters now come first, so the inner item with its automatic direction turns, while the
  // outer one still starts with 'outer'.
  type([0, 0], 'שלום ');
  await nextFrame();
  const right = document.querySelector('article')!.getBoundingClientRect().right;
  expect(right - inner()).toBeGreaterThan(60);
  expect(right - inner()).toBeLessThan(80);
});

test('whatever has been written, each line stands as it will when the page is opened again', async () => {
  const chance = seeded();
  // The list must not be empty, or the result is `undefined` in spite of its type.
  const oneOf = <Item,>(items: readonly Item[]): Item => items[Math.floor(chance() * items.length)]!;
  // The empty text stands here twice, so that it is drawn twice as often as each other one.
  const words = ['', '', 'hello', 'שלום', '+49 30 1234567', '12-15 €', '❤️ !?'];
  const sides = () =>
    [...document.querySelectorAll<HTMLElement>('article [dir]')].map((line) => {
      const { direction, textAlign } = getComputedStyle(line);
      return `${line.textContent} ${direction} ${textAlign}`;
    });
  for (let round = 0; round < 15; round++) {
    if (round > 0) editor.close();
    const kinds = ['paragraph', 'bulleted_list', 'heading'];
    // The level is there for headings, which count as unknown without one.
    editor = showEditor(Array.from({ length: 6 }, () => blockWith(oneOf(kinds), oneOf(words), { level: 1 })));
    const { state } = editor;
    // No more edits than blocks: even if the first five all remove one, the sixth still finds a
    // block to pick.
    for (let edit = 0; edit < 6; edit++) {
      const transaction = createTransaction(state);
      const block = oneOf(state.document.root.children);
      const way = oneOf(['add', 'remove', 'write', 'write', 'write']);
      if (way === 'add') transaction.insertNode(block.path, paragraphNode({ text: oneOf(words) }));
      else if (way === 'remove') transaction.deleteNode(block);
      else transaction.changeText(block, new Delta().delete(block.delta!.length).insert(oneOf(words)));
      state.apply(transaction);
      // Draws after every edit, so that the page passes through each state instead of jumping to
      // the last.
      await nextFrame();
    }
    const written = sides();
    // `sides` reads the whole document, so the edited page has to go before its reopened twin is
    // measured. `state` was kept aside for that.
    editor.close();
    editor = showEditor(state.document.toJson().document.children!);
    expect(written).toEqual(sides());
  }
});

test('numbers are read from left to right, on the side of the words around them', () => {
  editor = showEditor([
    block('paragraph', 'שלום'),
    block('paragraph', '+49 30 1234567'),
    table(['שם', '12-15 €']),
  ]);
  // The number beneath the Hebrew paragraph, and the paragraph in the cell behind the Hebrew one.
  for (const path of [[1], [2, 1, 0]]) {
    const left = (offset: number) => editor.geometry.caretRect({ path, offset })!.left;
    expect(left(0)).toBeLessThan(left(3));
    expect(left(3)).toBeLessThan(left(7));
    const box = document.querySelector('article')!.getBoundingClientRect();
    // Reading order and side are separate matters: the letters run to the right, but the line is
    // still aligned right.
    expect(left(7)).toBeGreaterThan(box.left + box.width / 2);
  }
});

test('the sign of an empty item stands where it will stand after a reload', async () => {
  const items = (...texts: string[]) => texts.map((text) => block('bulleted_list', text));
  const sideOf = () => editor.geometry.caretRect({ path: [1], offset: 0 })!.left > 200;
  editor = showEditor(items('hello', 'שלום'));
  expect(sideOf()).toBe(true);
  const { state } = editor;
  const emptied = createTransaction(state);
  // Removes all four letters. The empty item has no direction of its own now and takes over that
  // of 'hello' before it.
  emptied.deleteText(state.getNodeAtPath([1])!, 0, 4);
  state.apply(emptied);
  await nextFrame();
  expect(sideOf()).toBe(false);
  // The item before it now runs from right to left, too.
  type([0], 'שלום ');
  await nextFrame();
  expect(sideOf()).toBe(true);
  editor.close();
  editor = showEditor(items('שלום hello', ''));
  expect(sideOf()).toBe(true);
});
