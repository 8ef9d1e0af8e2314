/*
 * Drives the floating toolbar in a real browser: it selects text, scrolls, taps and presses, then
 * looks for the `menu` that stands in for the toolbar. Before each test an editor opens with sixty
 * equal paragraphs, enough to scroll and to give paths such as [3] something to point at. Time
 * moves by `pass`, so waits can be checked to the millisecond, while `expect.poll` allows for the
 * drawing that follows a change of state. Taps carry their own times, which decide whether two of
 * them count as one double tap.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { blockComponentBuilderMap } from '~/document/blocks/block_component_builder_map.ts';
import { createTransaction } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { caretAt, position, selectionIn } from '~/editor/core/selection.ts';
import { useBlockBox } from '../blocks/use_drawn_block.ts';
import { finger, nextFrame, pass, showEditor, stopTime } from '../testing/show_editor.tsx';
import { block, divider } from '../testing/stored_blocks.ts';
import { selectionExtraInfo } from './selection_extra_info.ts';

/**
 * Not a constant, because the picture test closes this editor and opens its own; `afterEach`
 * closes whichever is current.
 */
let editor: ReturnType<typeof showEditor>;
beforeEach(() => {
  stopTime();
  editor = showEditor(
    Array.from({ length: 60 }, () => block('paragraph', 'Label the lamp crates')),
    {
      // The anchor is in window coordinates, hence `fixed`. Without `margin: 0` the browser's own
      // margin for a menu would shift it, and the position test could not add the 40 back.
      floatingToolbar: ({ anchor }) => (
        <menu style={{ position: 'fixed', top: anchor.top - 40, margin: 0 }}>Copy</menu>
      ),
    },
  );
});
afterEach(() => {
  editor.close();
  vi.useRealTimers();
});

const isShown = () => document.querySelector('menu') !== null;
/**
 * Passes no drag mode unless told to. With a mouse the service would take that for keys and wait
 * 1000 ms, so the 400 ms expected here need `hasMouse()` to be false.
 */
const select = (selection = selectionIn([3], 0, 5), extraInfo = {}) =>
  editor.state.updateSelectionWithReason(selection, { reason: 'uiEvent', extraInfo });

test('the toolbar comes a moment after a selection, beside it, and goes with it', async () => {
  await select();
  await pass(399);
  // Starts the wait anew: 798 ms after the first selection nothing shows yet, and one more makes
  // 400 since this one.
  await select(selectionIn([3], 0, 8));
  await pass(399);
  expect(isShown()).toBe(false);
  await pass(1);
  await expect.poll(isShown).toBe(true);
  const top = document.querySelector('menu')!.getBoundingClientRect().top;
  // Browsers place letters on whole pixels, and lines on halves.
  expect(Math.abs(top + 40 - editor.geometry.caretRect(position([3], 0))!.top)).toBeLessThan(1);
  await select(caretAt([3], 0));
  await expect.poll(isShown).toBe(false);
});

test('scrolling hides it; a tap on the selection brings it back, and the next one ends the selection', async () => {
  await select();
  await expect.poll(isShown).toBe(true);
  // A short way, so that the selected words stay in sight. The service then notes that the toolbar
  // is only set aside, which lets the next tap bring it back without touching the selection.
  editor.scroll.jumpTo(30);
  await expect.poll(isShown).toBe(false);
  const { left, top } = editor.geometry.caretRect(position([3], 2))!;
  const spot = { x: left, y: top + 12 };
  await finger.tap(spot);
  await expect.poll(isShown).toBe(true);
  expect(editor.state.selection).toEqual(selectionIn([3], 0, 5));
  // 600 ms on, it counts as a single tap again. Showing the toolbar has cleared the note that it
  // was aside, so this tap places a caret.
  await finger.tap(spot, [600]);
  await expect.poll(isShown).toBe(false);
  expect(editor.state.selection).toEqual(caretAt([3], 2));
});

test('it comes when the text stands still, and only beside words that are in sight', async () => {
  await select();
  await pass(399);
  // Scrolling while a wait is running restarts it, so the 399 ms before it no longer count.
  editor.scroll.jumpTo(30);
  await nextFrame();
  await pass(399);
  expect(isShown()).toBe(false);
  await pass(1);
  await expect.poll(isShown).toBe(true);

  await select(selectionIn([4], 0, 5));
  // Far enough to take the selected line out of the window. When the wait ends, no rectangle is in
  // sight and the anchor stays null.
  editor.scroll.jumpTo(600);
  await nextFrame();
  await pass(400);
  await nextFrame();
  expect(isShown()).toBe(false);
});

const HighPicture = ({ node }: { node: Node }) => <div ref={useBlockBox(node)} style={{ height: 3000 }} />;

test('it comes beside a picture that is higher than the screen', async () => {
  editor.close();
  editor = showEditor([block('paragraph', 'The hall'), divider], {
    blockComponentBuilders: {
      ...blockComponentBuilderMap,
      divider: ({ node }) => <HighPicture node={node} />,
    },
    floatingToolbar: () => <menu>Copy</menu>,
  });
  await nextFrame();
  // The picture now begins above the window and ends below it. It counts all the same, as the
  // service asks for an overlap and not for a visible top.
  editor.scroll.jumpTo(500);
  await select({ start: position([0], 4), end: position([1], 1) });
  await expect.poll(isShown).toBe(true);
});

test('the caret has it when it is tapped a second time', async () => {
  const { left, top } = editor.geometry.caretRect(position([3], 2))!;
  await finger.tap({ x: left, y: top + 12 });
  await pass(400);
  expect(isShown()).toBe(false);
  // Later than the second half of a double tap.
  await finger.tap({ x: left, y: top + 12 }, [600]);
  await expect.poll(isShown).toBe(true);
});

/** Brings up a keyboard, until the function that it returns is called. */
function callKeyboard(): () => void {
  const height = vi.spyOn(window.visualViewport!, 'height', 'get').mockReturnValue(window.innerHeight - 300);
  // A mocked height raises no event by itself, so it has to be sent by hand, also after the real
  // height is back.
  const resize = () => window.visualViewport!.dispatchEvent(new Event('resize'));
  resize();
  return () => {
    height.mockRestore();
    resize();
  };
}

test('a finger that has rested on a word leaves it there, also when a keyboard comes', async () => {
  const { left, top } = editor.geometry.caretRect(position([3], 2))!;
  await finger.down({ x: left, y: top + 12 });
  // The long press takes 500 ms and the toolbar another 400, so it shows while the finger is still
  // down. Lifting the finger must then not count as a tap.
  await pass(1000);
  await expect.poll(isShown).toBe(true);
  await finger.up();
  await nextFrame();
  expect(isShown()).toBe(true);
  const putAway = callKeyboard();
  await nextFrame();
  expect(isShown()).toBe(true);
  putAway();
});

test('it stays beside a word that a keyboard would cover, and that moves up for it', async () => {
  const { left, top } = editor.geometry.caretRect(position([3], 2))!;
  await finger.down({ x: left, y: top + 12 });
  await pass(900);
  await finger.up();
  await expect.poll(isShown).toBe(true);
  const putAway = callKeyboard();
  // Stands for the text moving up. The keyboard has left a wait running, so this scroll hides the
  // toolbar only until 400 ms have passed, instead of setting it aside.
  editor.scroll.jumpTo(30);
  await nextFrame();
  await pass(400);
  await expect.poll(isShown).toBe(true);
  putAway();
});

test('a command that leaves the caret where it was asks for none', async () => {
  const { left, top } = editor.geometry.caretRect(position([3], 2))!;
  await finger.tap({ x: left, y: top + 12 });
  const { state } = editor;
  const command = createTransaction(state);
  command.updateNode(state.getNodeAtPath([3])!, { checked: true });
  // The same caret again looks like a second tap on it; the reason for the update is what tells
  // them apart.
  command.afterSelection = state.selection;
  state.apply(command);
  await pass(400);
  expect(isShown()).toBe(false);
});

test.each([
  ['a finger still holds a handle', { [selectionExtraInfo.dragMode]: 'leftSelectionHandle' }],
  ['somebody asks for none', { [selectionExtraInfo.disableFloatingToolbar]: true }],
])('none comes while %s', async (_, extraInfo) => {
  // `undefined` picks the default selection, five letters that would bring the toolbar after 400
  // ms if the extra info did not prevent it.
  await select(undefined, extraInfo);
  await pass(400);
  expect(isShown()).toBe(false);
});

test.each([
  ['on an empty line', '', 0],
  ['behind the last word of a line', 'Rua do Norte', 12],
  ['on a blank at the end of a line', 'Mover: ', 7],
])('a long press %s offers to paste there, and takes no word', async (_, text, end) => {
  const { state, geometry } = editor;
  const transaction = createTransaction(state);
  // 100 reaches past the 21 letters of the line, so none of them remain.
  transaction.replaceText(state.getNodeAtPath([3])!, 0, 100, text);
  state.apply(transaction);
  await nextFrame();
  const { left, top } = geometry.caretRect(position([3], end))!;
  await finger.down({ x: left + 20, y: top + 12 });
  // Just long enough for the long press. A caret placed once brings no toolbar by itself;
  // `caretHeld` starts the wait that the next 400 ms complete.
  await pass(500);
  await finger.up();
  await pass(400);
  await expect.poll(isShown).toBe(true);
  expect(state.selection).toEqual(caretAt([3], end));
});

test('a tap on the caret’s ball hides and shows it, and a tap beside the ball means the text', async () => {
  const { left, top, bottom } = editor.geometry.caretRect(position([3], 2))!;
  const ball = { x: left, y: bottom + 8 };
  await finger.tap({ x: left, y: top + 12 });
  await expect.poll(() => document.querySelector('[data-ball]')).not.toBeNull();
  await pass(400);
  await finger.tap(ball, [600]);
  await expect.poll(isShown).toBe(true);
  await finger.tap(ball, [1200]);
  await expect.poll(isShown).toBe(false);
  expect(editor.state.selection).toEqual(caretAt([3], 2));
  // Near the ball but not on it, and below the caret's line, so the tap goes through to the next
  // paragraph.
  await finger.tap({ x: left + 18, y: bottom + 14 }, [1800]);
  expect(editor.state.selection?.start.path).toEqual([4]);
});

test('a tap on the ball at an end of what is selected hides and shows it, and nothing else happens', async () => {
  const { left, top, bottom } = editor.geometry.caretRect(position([3], 0))!;
  // Two taps 100 ms apart select the word "Label", letters 0 to 5.
  await finger.tap({ x: left + 12, y: top + 12 }, [0, 100]);
  await pass(400);
  await expect.poll(isShown).toBe(true);
  const selected = selectionIn([3], 0, 5);
  const end = editor.geometry.caretRect(position([3], 5))!.left;
  // The toolbar is showing at first, so the expected values alternate. The first and last spots
  // both have to hit the ball at the start, and the second the one at the end; a second between
  // taps keeps them single.
  for (const [x, time, shown] of [
    [left - 6, 1000, false],
    [end + 6, 2000, true],
    [left - 14, 3000, false],
  ] as const) {
    await finger.tap({ x, y: bottom + 6 }, [time]);
    await expect.poll(isShown).toBe(shown);
    expect(editor.state.selection).toEqual(selected);
  }
});
