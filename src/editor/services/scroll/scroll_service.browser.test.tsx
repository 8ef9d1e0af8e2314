/*
 * Runs the scroll service in a browser on an editor of numbered paragraphs, and checks which block
 * or caret it brings into sight and when it leaves the text alone. Each test opens its own editor,
 * and most then change the selection, the document or the pointer and read `scroll.dy`,
 * `visibleRange` or the caret's height. Following starts 250 ms after a selection change, and
 * further looks come in later frames, so the tests use `pass` for the wait, `nextFrame` for frames
 * and `expect.poll` for where the text comes to rest.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { makeRoom } from '~/document/toolbar/open_text_sheet.tsx';
import { pageCommands } from '~/editor/commands/scroll_commands.ts';
import { createTransaction } from '~/editor/core/editor_state.ts';
import { caretAt, position } from '~/editor/core/selection.ts';
import { deleteSelection } from '../input/delete_selection.ts';
import { finger, mouse, nextFrame, pass, showEditor, stopTime } from '../testing/show_editor.tsx';
import { block } from '../testing/stored_blocks.ts';

let editor: ReturnType<typeof showEditor>;
beforeEach(() => {
  stopTime();
});
afterEach(() => {
  editor.close();
  vi.useRealTimers();
});

const open = (count = 200, props = {}) => {
  editor = showEditor(
    Array.from({ length: count }, (_, index) => block('paragraph', `line ${index}`)),
    props,
  );
};
const caretTop = () => editor.geometry.caretRect(editor.state.selection!.end)!.top;

test('the text follows the caret a moment later, with room around it', async () => {
  open();
  await editor.state.updateSelectionWithReason(caretAt([60]), { reason: 'transaction' });
  await pass(249);
  expect(editor.scroll.dy).toBe(0);
  await pass(1);
  await expect.poll(caretTop).toBeLessThan(window.innerHeight - 75);
  // The caret's middle ends up 75 above the lower edge, the `roomAroundCaret`, so its top lies a
  // little higher. The bound of 150 shows that the text went no further than needed.
  expect(caretTop()).toBeGreaterThan(window.innerHeight - 150);
  await editor.state.updateSelectionWithReason(caretAt([30]), { reason: 'transaction' });
  await expect.poll(caretTop).toBeGreaterThan(40);
});

test.each([
  ['a click', () => editor.state.updateSelectionWithReason(caretAt([3]), { reason: 'uiEvent' })],
  ['a block was added', () => editor.scroll.showAdded(editor.state.document.root.childAt(60)!)],
])('it stays where the wheel has brought it right after %s', async (_, work) => {
  open();
  await work();
  await pass(100);
  // A wheel event made by script doesn't scroll anything itself; it reaches the listener that
  // drops the pending follow and the remaining looks. `jumpTo` then goes the way that the wheel
  // would have gone.
  document.querySelector('article')!.dispatchEvent(new WheelEvent('wheel', { deltaY: 900, bubbles: true }));
  editor.scroll.jumpTo(900);
  // Five rounds of 50 ms after the first 100 go beyond the 250 ms wait, and the frame in each
  // gives a leftover look its chance to pull the text back.
  for (let count = 0; count < 5; count++) {
    await nextFrame();
    await pass(50);
  }
  expect(editor.scroll.dy).toBe(900);
});

test('a block that was just added is shown in place of the caret far below it, until people go on', async () => {
  open();
  const added = editor.state.document.root.childAt(60)!;
  const bottom = () => editor.geometry.caretRect(caretAt([60]).end)?.bottom;
  await editor.state.updateSelectionWithReason(caretAt([120]), { reason: 'transaction' });
  // This has to come after the selection change, whose subscriber clears `#showInstead`. The
  // follow that the caret at 120 has already started then finds the added block in its place.
  editor.scroll.showAdded(added);
  await pass(250);
  await expect.poll(bottom).toBeLessThan(window.innerHeight + 1);
  const { dy } = editor.scroll;
  await pass(500);
  expect(editor.scroll.dy).toBe(dy);
  await editor.state.updateSelectionWithReason(caretAt([121]), { reason: 'transaction' });
  await pass(250);
  await expect.poll(caretTop).toBeLessThan(window.innerHeight - 75);
});

test('it stays with a block to which something is done, and not with the caret far below', async () => {
  open();
  const { scroll, state } = editor;
  await state.updateSelectionWithReason(caretAt([150]), { reason: 'transaction' });
  await pass(250);
  scroll.jumpTo(0);
  const comeBack = makeRoom(state, { block: state.getNodeAtPath([5])! });
  await pass(250);
  expect(scroll.dy).toBe(0);
  comeBack();
  await pass(250);
  expect([scroll.dy, state.selection]).toEqual([0, caretAt([150])]);
  // One character further in the same block is enough: this new selection ends the keeping and has
  // the caret followed again.
  await state.updateSelectionWithReason(caretAt([150], 1), { reason: 'transaction' });
  await pass(250);
  expect(scroll.visibleRange!.last).toBeGreaterThan(149);
});

test.each(['selectAll', 'searchHighlight'] as const)('it stays where it is for %s', async (reason) => {
  open();
  const all = { start: position([0]), end: position([199], 5) };
  // Right after the caret, which it was about to follow.
  await editor.state.updateSelectionWithReason(caretAt([3]), { reason: 'uiEvent' });
  await pass(100);
  // The wait begun by the click isn't restarted, so it runs out 150 ms from here.
  // `revealSelection` reads the reason only then, finds the new one and returns before it looks at
  // the caret.
  await editor.state.updateSelectionWithReason(all, { reason });
  await pass(250);
  expect(editor.scroll.dy).toBe(0);
});

test('goes no further than the ends, and to whole blocks', async () => {
  open();
  const { scroll, state } = editor;
  scroll.jumpTo(-50);
  expect(scroll.dy).toBe(0);
  scroll.jumpTo(1_000_000);
  expect(scroll.dy).toBeCloseTo(scroll.maxScrollExtent, 0);
  await nextFrame();
  expect(scroll.visibleRange!.last).toBe(199);
  const block = state.document.root.childAt(70)!;
  scroll.jumpToBlock(block);
  await nextFrame();
  // Blocks that were far away may have had a guessed height, so the first jump can land beside the
  // block; once a frame has laid them out, the second lands on it.
  scroll.jumpToBlock(block);
  expect(scroll.visibleRange!.first).toBe(70);
});

test('the keys for a page go on from where the last one led, and take the caret along', async () => {
  open();
  const { scroll, state } = editor;
  const press = (command: string) =>
    pageCommands.find((shortcut) => shortcut.command === command)!.execute(state);
  const line = () => state.selection!.end.path[0]!;
  state.selection = caretAt([4], 3);
  for (let count = 0; count < 3; count++) press('page down');
  expect(scroll.dy).toBeCloseTo(3 * scroll.onePageHeight, 0);
  const { first, last } = scroll.visibleRange!;
  expect([line() > first, line() < last, state.selection!.end.offset]).toEqual([true, true, 3]);
  await pass(250);
  expect(scroll.dy).toBeCloseTo(3 * scroll.onePageHeight, 0);
  const { end: start } = state.selection!;
  press('shift+page up');
  expect(state.selection!.start).toEqual(start);
  expect(line()).toBeLessThan(first);
  // Together with shift+page up these are four pages up after three down, so the last one runs
  // against the beginning.
  for (let count = 0; count < 3; count++) press('page up');
  expect(state.selection).toEqual(caretAt([0]));
});

test('a finger that drags the selection to the edge takes the text along', async () => {
  open();
  const { left, top } = editor.geometry.caretRect(position([5], 2))!;
  await finger.tap({ x: left, y: top + 10 }, [0, 100]);
  const end = () => document.querySelector('[data-handle=right] [data-ball]');
  await expect.poll(end).not.toBeNull();
  const grip = end()!.getBoundingClientRect();
  // Where the text reaches down to the window's end, this point is 35 into the zone of 40 that
  // `scrollAtEdge` watches, which makes a step of ceil(35 / 4) = 9.
  await finger.drag({ x: grip.left, y: grip.bottom }, { x: grip.left, y: window.innerHeight - 5 });
  await expect.poll(() => editor.scroll.dy).toBeGreaterThan(200);
  const reached = editor.state.selection!.end.path[0]!;
  await expect.poll(() => editor.state.selection!.end.path[0]).toBeGreaterThan(reached + 3);
  await finger.up();
  expect(editor.state.selection!.start).toEqual(position([5], 0));
  const { dy } = editor.scroll;
  await pass(250);
  await nextFrame();
  expect(editor.scroll.dy).toBe(dy);
});

test('a click at the edge sets the caret there, and only a drag takes the text along', async () => {
  open();
  const edge = { x: 100, y: window.innerHeight - 5 };
  const frames = async () => {
    for (let count = 0; count < 5; count++) await nextFrame();
  };
  await mouse.send('mousePressed', edge);
  const { selection } = editor.state;
  await frames();
  expect(editor.scroll.dy).toBe(0);
  // The toolbar has come and moved the text, and a hand on a mouse is never quite still.
  editor.scroll.jumpTo(90);
  // After the jump the same point lies over other text, so taking this small move for a drag would
  // change the selection.
  await mouse.send('mouseMoved', { ...edge, x: edge.x + 2 });
  await frames();
  expect([editor.scroll.dy, editor.state.selection]).toEqual([90, selection]);
  await mouse.send('mouseMoved', { ...edge, x: edge.x + 20 });
  await expect.poll(() => editor.scroll.dy).toBeGreaterThan(190);
  await mouse.send('mouseReleased', edge);
  expect(editor.state.selection!.end.path[0]).toBeGreaterThan(selection!.end.path[0]! + 1);
});

test('an undo of what was done elsewhere shows that, and not the caret', async () => {
  open();
  const { scroll, state } = editor;
  await state.updateSelectionWithReason(caretAt([150]), { reason: 'transaction' });
  await pass(250);
  const mark = (index: number) => {
    const transaction = createTransaction(state);
    transaction.updateNode(state.getNodeAtPath([index])!, { checked: true });
    // Without a selection of its own, the change gives its undo no caret to go back to, so the
    // service shows the changed block instead. Sealing makes each mark an undo step by itself.
    state.apply(transaction, { updateSelection: false });
    state.undoManager.seal();
  };
  const isInSight = (index: number) =>
    scroll.visibleRange!.first <= index && index <= scroll.visibleRange!.last;
  mark(100);
  scroll.jumpTo(0);
  mark(5);
  state.undoManager.undo();
  await pass(250);
  // Block 5 was marked last, so it is undone first, and it is already in sight at the top: nothing
  // moves.
  expect([scroll.dy, state.selection]).toEqual([0, caretAt([150])]);
  state.undoManager.undo();
  await pass(250);
  expect([isInSight(100), state.selection]).toEqual([true, caretAt([150])]);
  await state.updateSelectionWithReason(caretAt([150], 1), { reason: 'transaction' });
  await pass(250);
  expect(isInSight(150)).toBe(true);
});

test('an undo leads to the lines that it brings back, also from far away in a long page', async () => {
  open(1500);
  const { scroll, state } = editor;
  const isInSight = (index: number) =>
    scroll.visibleRange!.first <= index && index <= scroll.visibleRange!.last;
  const goTo = async (index: number) => {
    await state.updateSelectionWithReason(caretAt([index]), { reason: 'transaction' });
    await pass(250);
    await expect.poll(() => isInSight(index)).toBe(true);
    // What is far away now is passed over from the next frames on.
    for (let count = 0; count < 5; count++) await nextFrame();
  };
  await goTo(480);
  state.selection = { start: position([200]), end: position([480]) };
  deleteSelection(state);
  await goTo(200);
  await goTo(1200);
  state.undoManager.undo();
  await pass(250);
  // 480 is the end of the selection that was deleted, and `revealSelection` goes by the end.
  await expect.poll(() => isInSight(480)).toBe(true);
});

test('an empty document has no visible blocks', () => {
  open(0);
  expect(editor.scroll.visibleRange).toBeNull();
});

test('in a page that scrolls by itself, the page is scrolled', async () => {
  open(200, { shrinkWrap: true });
  const page = editor.place;
  await editor.state.updateSelectionWithReason(caretAt([60]), { reason: 'transaction' });
  await expect.poll(() => page.scrollTop).toBeGreaterThan(500);
  // `dy` reads whichever element scrolls, here the page around the editor and not the whole
  // document.
  expect(editor.scroll.dy).toBe(page.scrollTop);
});
