/*
 * Drives an editor in the browser with touches, mouse and bare events, and reads the outcome from
 * its selection, the focus and the marks drawn on the page. A test starts with the same five
 * blocks, unless it closes that editor and shows another. The new one has to go into the shared
 * `editor`, because the helpers measure there and the clean-up closes it. Points come from the
 * geometry at the moment of asking, so they must be asked for again once the layout has changed.
 * Where a result depends on time or on drawing, the tests let time pass or wait for a frame first.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { createTransaction } from '~/editor/core/editor_state.ts';
import { caretAt, position, selectionIn } from '~/editor/core/selection.ts';
import { centreOf } from '~/ui_kit/stack/pointer_in_test.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { EditorServiceKeys } from '../editor_service_keys.ts';
import { finger, mouse, nextFrame, pass, showEditor, stopTime } from '../testing/show_editor.tsx';
import { block, blockWith, bullet, divider, heading, table } from '../testing/stored_blocks.ts';
import { selectionExtraInfo } from './selection_extra_info.ts';

let editor: ReturnType<typeof showEditor>;
beforeEach(async () => {
  // With the letters of another font a place is found that nobody taps any more.
  await document.fonts.load('1em Poppins');
  stopTime();
  // The tests address these blocks by path. The paragraph at [1] has 23 letters, with "van" at 4
  // to 7 and "comes" at 8 to 13. The divider at [2] has no text, "Long table" at [3, 0] is nested,
  // and the to-do at [4] is empty.
  editor = showEditor([
    heading('Moving day'),
    block('paragraph', 'The van comes on Friday'),
    divider,
    bullet('North room', bullet('Long table')),
    blockWith('todo_list', '', { checked: false }),
  ]);
});
afterEach(() => {
  editor.close();
  vi.useRealTimers();
});

/** The middle of the line right before the letter. */
function at(path: number[], offset: number) {
  const { left, top, height } = editor.geometry.caretRect(position(path, offset))!;
  return { x: left + 1, y: top + height / 2 };
}

/** A point on the handle, below the caret and beside the ball, as soon as the handle is there. */
async function handle(type: string) {
  const find = () => document.querySelector(`[data-handle=${type}]`);
  await expect.poll(find).not.toBeNull();
  const { bottom } = find()!.querySelector('[data-ball]')!.getBoundingClientRect();
  return { x: find()!.getBoundingClientRect().left, y: bottom };
}

test('a phone’s screen reader taps without a pointer: the caret goes behind the block’s text', async () => {
  // These are mouse events without any pointer event. `listenToReaders` starts with its last
  // pointer infinitely long ago, so it takes the click for a reader's and puts the caret at 10,
  // behind "Long table".
  const line = page.getByText('Long table').element();
  for (const type of ['mousedown', 'mouseup', 'click']) {
    line.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true }));
  }
  expect(editor.state.selection).toEqual(caretAt([3, 0], 10));
  expect(document.activeElement?.tagName).toBe('TEXTAREA');
});

describe('a finger', () => {
  // The numbers are the times of the taps. Gaps of 250 and 200 still belong to one gesture, while
  // 350 is too long and leaves two single taps. Offset 9 lies within "comes", hence the word from
  // 8 to 13.
  test.each([
    ['once: the caret', [0], caretAt([1], 9)],
    ['twice: the word', [0, 250], selectionIn([1], 8, 13)],
    ['three times: the whole block', [0, 250, 450], selectionIn([1], 0, 23)],
    ['twice, but slowly: the caret', [0, 350], caretAt([1], 9)],
  ])('taps %s', async (_, times, selected) => {
    await finger.tap(at([1], 9), times);
    expect(editor.state.selection).toEqual(selected);
  });

  test('rests: the word', async () => {
    await finger.down(at([3, 0], 2));
    await pass(500);
    expect(editor.state.selection).toEqual(selectionIn([3, 0], 0, 4));
    // An iPhone only shows its keyboard for a focus that is given at the end of a touch.
    const entered = vi.fn();
    // The listener is put on the element that already has the focus after the long press. It is
    // called only if that element gains the focus anew, so the test fails when lifting the finger
    // does not give it again.
    document.activeElement!.addEventListener('focus', entered);
    await finger.up();
    expect(entered).toHaveBeenCalled();
    expect(editor.state.selection).toEqual(selectionIn([3, 0], 0, 4));
  });

  test('ticks a task without calling the keyboard, also after it has rested on a word', async () => {
    await finger.down(at([1], 9));
    await pass(500);
    await finger.up();
    const field = document.activeElement as HTMLElement;
    // An element that has the focus gets no focus event when it is asked for again. Without the
    // blur, a tap on the box that calls the keyboard would go unnoticed.
    field.blur();
    const entered = vi.fn();
    field.addEventListener('focus', entered);
    const box = page.getByRole('checkbox');
    await finger.tap(centreOf(box.element()));
    await expect.element(box).toBeChecked();
    expect(entered).not.toHaveBeenCalled();
  });

  // The number is how far across the sign the finger lands. At 0.8 the nearest place for a caret
  // is already behind the sign, and at 0.2 of the second emoji it is the border with the first,
  // yet the sign under the finger is meant. The last row names another result: resting on the stop
  // selects "milk".
  test.each([
    ['an emoji', 0.8, '😂'],
    ['an emoji behind another one', 0.2, '🎂'],
    ['a sign', 0.8, '½'],
    ['a word', 0.1, 'milk'],
    ['a word', 0.95, 'milk'],
    ['the stop behind a word', 0.9, '.', 'milk'],
  ])('rests on %s, at %f of it', async (_, part, sign, selected = sign) => {
    editor.close();
    const text = 'Cake😂🎂 ½ l milk. And';
    editor = showEditor([block('paragraph', text)]);
    const start = text.indexOf(sign);
    // Offsets count UTF-16 units, as `indexOf` does: each emoji takes two, so the second one runs
    // from 6 to 8.
    const [box] = editor.geometry.selectionRects(selectionIn([0], start, start + sign.length));
    await finger.down({ x: box!.left + box!.width * part, y: box!.top + 12 });
    await pass(500);
    await finger.up();
    const from = text.indexOf(selected);
    expect(editor.state.selection).toEqual(selectionIn([0], from, from + selected.length));
  });

  test('rests beside the caret: the word there', async () => {
    await finger.tap(at([1], 9));
    // The finger may only come down once the handle is drawn, since the test is about a word right
    // beside it.
    await handle('collapsed');
    await finger.down(at([1], 10));
    await pass(500);
    await finger.up();
    expect(editor.state.selection).toEqual(selectionIn([1], 8, 13));
  });

  test('scrolls without moving the caret', async () => {
    await finger.tap(at([0], 3));
    await finger.drag(at([3], 3), at([1], 3));
    await finger.up();
    await nextFrame();
    expect(editor.state.selection).toEqual(caretAt([0], 3));
  });

  test('drags an end over other blocks, and past the other end', async () => {
    const complain = vi.spyOn(console, 'error');
    await finger.tap(at([1], 9), [0, 100]);
    await nextFrame();
    const grip = await handle('right');
    // The finger holds the handle below the line it means. This distance is added to each target,
    // so that the end lands in the intended line and not in one above it.
    const down = grip.y - at([1], 13).y;
    const to = at([3, 0], 4);
    await finger.drag(grip, { x: to.x, y: to.y + down });
    expect(editor.state.selection).toEqual({ start: position([1], 8), end: position([3, 0], 4) });
    expect(editor.state.selectionExtraInfo?.[selectionExtraInfo.dragMode]).toBe('rightSelectionHandle');
    const before = at([0], 2);
    await finger.move({ x: before.x, y: before.y + down });
    await nextFrame();
    // The dragged end has passed the fixed one at [1], 8, which now becomes the end. A selection
    // made with handles stays in the order of the document, unlike one dragged backward with the
    // mouse.
    expect(editor.state.selection).toEqual({ start: position([0], 2), end: position([1], 8) });
    await finger.up();
    expect(editor.state.selection).toEqual({ start: position([0], 2), end: position([1], 8) });
    // React says it when something is measured while it draws.
    expect(complain).not.toHaveBeenCalled();
    complain.mockRestore();
  });

  test('moves each end of a short word, wherever it takes hold beside it', async () => {
    // Each row has the handle, how far beside it the finger lands, the offset to drag to and the
    // result. The double tap selects "of", 4 to 6; moving the left end to 2 gives 2 to 6, and the
    // right end to 8 gives 4 to 8.
    for (const [type, aside, end, selected] of [
      ['left', -30, 2, selectionIn([0], 2, 6)],
      ['left', -4, 2, selectionIn([0], 2, 6)],
      ['right', 4, 8, selectionIn([0], 4, 8)],
      ['right', 30, 8, selectionIn([0], 4, 8)],
    ] as const) {
      // A new one knows nothing of the last touch, which would make three taps of the next two.
      editor.close();
      editor = showEditor([block('paragraph', 'One of the boxes')]);
      await finger.tap(at([0], 5), [0, 100]);
      const grip = await handle(type);
      // The finger travels as far as the end has to, from 4 or 6 to the wanted offset, so the
      // distance beside the handle stays the same throughout.
      const by = at([0], end).x - at([0], type === 'left' ? 4 : 6).x;
      await finger.drag({ x: grip.x + aside, y: grip.y }, { x: grip.x + aside + by, y: grip.y });
      await finger.up();
      expect(editor.state.selection).toEqual(selected);
    }
  });

  test('moves the end whose ball it takes hold of, however close the other one is', async () => {
    editor.close();
    editor = showEditor([block('paragraph', 'Carry the lamps and\nthe boxes')]);
    await finger.tap(at([0], 11), [0, 100]);
    // Offset 28 is in the second line, eight letters in, and so near the start at 10 in the line
    // above. The two handles come close to each other, and only the ball tells which one is meant.
    const end = 28;
    await editor.state.updateSelectionWithReason(selectionIn([0], 10, end), { reason: 'uiEvent' });
    await nextFrame();
    const grip = await handle('left');
    // `handle` answers with the handle's left edge and the ball's lower edge, so this point is
    // moved up and to the left, onto the ball.
    const ball = { x: grip.x - 6, y: grip.y - 6 };
    await finger.drag(ball, { x: ball.x + at([0], 6).x - at([0], 10).x, y: ball.y });
    await finger.up();
    expect(editor.state.selection).toEqual(selectionIn([0], 6, end));
  });

  test('moves an end by a single letter, and selects the word beside a selected one', async () => {
    editor.close();
    editor = showEditor([block('paragraph', 'One of the boxes')]);
    await finger.tap(at([0], 5), [0, 100]);
    const grip = await handle('right');
    const aside = { x: grip.x + 30, y: grip.y };
    // The way is one letter wide, from 6 to 7. The result ends behind the space after "of", so a
    // dragged end does not jump to whole words.
    await finger.drag(aside, { x: aside.x + at([0], 7).x - at([0], 6).x, y: aside.y });
    await finger.up();
    expect(editor.state.selection).toEqual(selectionIn([0], 4, 7));
    await nextFrame();
    // Offset 8 lies in "the", which begins at 7, exactly where the selection ends. The long press
    // has to select that word and not count as a touch on the selected text or its handle.
    await finger.down(at([0], 8));
    await pass(500);
    await finger.up();
    expect(editor.state.selection).toEqual(selectionIn([0], 7, 10));
  });

  test('leaves a table’s buttons beside the caret to a tap', async () => {
    editor.close();
    editor = showEditor([table(['Item', 'Lamp'], ['Room', 'North'])]);
    const isFree = (name: string, x: number, part: number) => {
      const button = page.getByRole('button', { name }).element();
      const { top, height } = button.getBoundingClientRect();
      // `elementFromPoint` finds the topmost element, so this is false wherever a handle lies over
      // the button. `contains` also accepts something drawn inside the button.
      return button.contains(document.elementFromPoint(x, top + height * part));
    };
    const inFirstColumn = at([0, 1, 0], 0);
    await finger.tap(inFirstColumn);
    await handle('collapsed');
    // It reaches over the cell's edge.
    expect(isFree('Row actions', inFirstColumn.x - 13, 0.9)).toBe(true);
    expect(isFree('Row actions', inFirstColumn.x - 7, 0.6)).toBe(true);
    const inLastRow = at([0, 3, 0], 2);
    await finger.tap(inLastRow);
    await handle('collapsed');
    await expect.poll(() => isFree('Add row after', inLastRow.x + 15, 0.3)).toBe(true);
  });

  test('drags the caret: the keyboard hears of it only in the end', async () => {
    await finger.tap(at([1], 4));
    await nextFrame();
    const heard: unknown[] = [];
    editor.state.selectionNotifier.subscribe(() =>
      heard.push(editor.state.selectionExtraInfo?.[selectionExtraInfo.doNotAttachTextService]),
    );
    // A browser that follows them, too, would take a tap soon after for their end.
    const isLeftToBrowser: boolean[] = [];
    // Listening at the window lets the editor's own listeners on the way up run first, so
    // `defaultPrevented` tells what they decided.
    const follow = (event: TouchEvent) => isLeftToBrowser.push(!event.defaultPrevented);
    window.addEventListener('touchmove', follow);
    const grip = await handle('collapsed');
    await finger.drag(grip, { x: grip.x + at([1], 12).x - at([1], 4).x, y: grip.y });
    await finger.up();
    window.removeEventListener('touchmove', follow);
    // Without a single move recorded, the next check would pass for nothing.
    expect(isLeftToBrowser).not.toHaveLength(0);
    expect(isLeftToBrowser).not.toContain(true);
    expect(editor.state.selection).toEqual(caretAt([1], 12));
    // False lets the keyboard follow the selection. It may come only with the last change, when
    // the finger is lifted; an earlier one would bother the keyboard during the drag.
    expect(heard.slice(0, -1)).not.toContain(false);
    expect(heard.at(-1)).toBe(false);
  });

  test('drags the caret over a block without text, and lets go of it there', async () => {
    await finger.tap(at([1], 4));
    await nextFrame();
    const grip = await handle('collapsed');
    const down = grip.y - at([1], 4).y;
    const above = (place: { x: number; y: number }) => ({ x: place.x, y: place.y + down });
    // The drag crosses the divider first and goes on to text, so a place without a caret must not
    // end it.
    await finger.drag(grip, above(at([2], 0)));
    await finger.move(above(at([3], 5)));
    await nextFrame();
    expect(editor.state.selection).toEqual(caretAt([3], 5));
    await finger.move(above(at([2], 0)));
    await finger.up();
    await nextFrame();
    // Back over the divider, the caret keeps the last place it had in text, and lifting the finger
    // there leaves a single caret drawn.
    expect(editor.state.selection).toEqual(caretAt([3], 5));
    expect(document.querySelectorAll('[data-mark=caret]')).toHaveLength(1);
  });

  test.each(['left', 'right'])('lets go of the %s end after a letter has come in', async (type) => {
    await finger.tap(at([1], 9), [0, 100]);
    await nextFrame();
    const grip = await handle(type);
    await finger.drag(grip, { x: grip.x + 20, y: grip.y });
    const typed = createTransaction(editor.state);
    // All 23 letters give way to one while the finger still holds the handle, so both ends of the
    // selection, 8 and 13, now lie beyond the text.
    typed.replaceText(editor.state.getNodeAtPath([1])!, 0, 23, 'x');
    editor.state.apply(typed);
    await finger.move({ x: grip.x + 30, y: grip.y });
    await nextFrame();
    await finger.up();
    await nextFrame();
    // Neither the later move nor the lift may bring the old offsets back: the caret stays behind
    // the "x", and nothing remains of the drag.
    expect(editor.state.selection).toEqual(caretAt([1], 1));
    expect(document.querySelectorAll('[data-mark=caret]')).toHaveLength(1);
    expect(editor.state.services.get(EditorServiceKeys.selectionService)!.dragPoint.state).toBeNull();
  });

  test('finds no handle after typing', async () => {
    await finger.tap(at([1], 4));
    const handles = () => document.querySelectorAll('[data-handle]').length;
    await expect.poll(handles).toBe(1);
    // Only the reason differs from a change made by touch. With "transaction", as after typing,
    // the handle of the tap before has to go.
    await editor.state.updateSelectionWithReason(caretAt([1], 5), { reason: 'transaction' });
    await expect.poll(handles).toBe(0);
  });

  test('taps the first letter of a to-do, and not the box beside it', async () => {
    await finger.tap(at([4], 0));
    await nextFrame();
    // The caret's place before the first letter is right beside the box, so a target that reaches
    // too far would tick it.
    expect(document.querySelector('[role=checkbox]')!.getAttribute('aria-checked')).toBe('false');
    expect(editor.state.selection).toEqual(caretAt([4], 0));
  });

  test('ticks a to-do without moving the caret', async () => {
    await finger.tap(at([1], 4));
    const { left, top } = document.querySelector('[role=checkbox]')!.getBoundingClientRect();
    await finger.tap({ x: left + 10, y: top + 10 });
    await expect
      .poll(() => document.querySelector('[role=checkbox]')!.getAttribute('aria-checked'))
      .toBe('true');
    expect(editor.state.selection).toEqual(caretAt([1], 4));
    expect(document.activeElement).toBe(document.querySelector('textarea'));
  });

  // In the first row the caret's handle hangs down from "Red lamp" over the second box, index 1.
  // In the second, two taps select "Red", and its left handle lies over the box of the same line,
  // index 0.
  test.each([
    ['below the caret', [0], 1, caretAt([0], 0)],
    ['beside the selected word', [0, 100], 0, selectionIn([0], 0, 3)],
  ])('ticks the to-do %s, where a handle lies over the box', async (_, taps, index, selected) => {
    editor.close();
    editor = showEditor(
      ['Red lamp', 'Blue lamp'].map((text) => blockWith('todo_list', text, { checked: false })),
    );
    await finger.tap(at([0], 0), taps);
    await handle(taps.length > 1 ? 'left' : 'collapsed');
    const box = document.querySelectorAll('[role=checkbox]')[index]!;
    const { x, y } = centreOf(box);
    // Makes sure of the premise: if the handle did not cover the box, the tap would reach it
    // anyway and prove nothing.
    expect(document.elementFromPoint(x, y)!.closest('[data-handle]')).not.toBeNull();
    // The late time sets this tap apart from those at 0 and 100, so that it does not count as one
    // more of them.
    await finger.tap({ x, y }, [1000]);
    await expect.poll(() => box.getAttribute('aria-checked')).toBe('true');
    expect(editor.state.selection).toEqual(selected);
  });
});

describe('a mouse', () => {
  test('drags over blocks of every kind, forward and backward', async () => {
    await mouse.drag(at([1], 4), at([3, 0], 4));
    expect(editor.state.selection).toEqual({ start: position([1], 4), end: position([3, 0], 4) });
    await mouse.drag(at([3], 5), at([0], 1));
    // A mouse selection keeps its direction: `start` is where the button went down, even though it
    // comes later in the document than `end`.
    expect(editor.state.selection).toEqual({ start: position([3], 5), end: position([0], 1) });
  });

  // Each row has the cell and offset pressed, the place reached and the offset where the selection
  // then starts. Pressed behind "Hall" at 4 and dragged to another cell, it starts at 0 and takes
  // the word in; backward from before "120" it starts at 3. From the middle of a word, within one
  // cell or out of the table, the start stays where it was pressed.
  test.each([
    ['from beside a cell’s words: with them', [0, 0, 0], 4, [0, 3, 0], 3, 0],
    ['back from before a cell’s words: with them', [0, 3, 0], 0, [0, 0, 0], 2, 3],
    ['from the middle of a cell’s words', [0, 0, 0], 2, [0, 3, 0], 3, 2],
    ['from beside a cell’s words out of the table', [0, 0, 0], 4, [1], 2, 4],
    ['back within the cell', [0, 0, 0], 4, [0, 0, 0], 1, 4],
  ])('drags over a table, %s', async (_, from, pressed, to, reached, start) => {
    editor.close();
    editor = showEditor([table(['Hall', 'Seats'], ['A', '120']), block('paragraph', 'Rooms')]);
    await mouse.drag(at(from, pressed), at(to, reached));
    expect(editor.state.selection).toEqual({ start: position(from, start), end: position(to, reached) });
  });

  test('with Shift, selects from where the selection began', async () => {
    await mouse.click(at([1], 4));
    await mouse.click(at([3], 5), { shift: true });
    await mouse.click(at([1], 8), { shift: true });
    // The second Shift click measures from 4 again and not from [3], 5, which the first one had
    // reached: the start stays fixed and only the end moves.
    expect(editor.state.selection).toEqual(selectionIn([1], 4, 8));
  });

  test('selects from buttons in the text on, and up to them; a click is still theirs', async () => {
    const box = page.getByRole('checkbox').element();
    const isTicked = () => box.getAttribute('aria-checked') === 'true';
    await mouse.drag(centreOf(box), at([3, 0], 4));
    expect([editor.state.selection, isTicked()]).toEqual([
      { start: position([4], 0), end: position([3, 0], 4) },
      false,
    ]);
    await mouse.drag(at([2], 0), at([1], 4));
    // A drag that begins on the divider and goes up starts behind it, at 1, so that the divider is
    // part of the selection.
    expect(editor.state.selection).toEqual({ start: position([2], 1), end: position([1], 4) });
    await mouse.click(at([3], 5));
    await mouse.click(centreOf(box), { shift: true });
    expect([editor.state.selection, isTicked()]).toEqual([
      { start: position([3], 5), end: position([4], 0) },
      false,
    ]);
    // `leaveOutClick` removes its listener in a timer. That has to run before the next press, or
    // the click meant for the box would be swallowed too.
    await pass(0);
    // A hand on a mouse is never quite still.
    const { x, y } = centreOf(box);
    // The pointer travels eight pixels within the box, which must still be a click and tick it,
    // not a drag that selects.
    await mouse.drag({ x: x - 4, y }, { x: x + 4, y });
    await expect.poll(isTicked).toBe(true);
  });

  test('takes a divider into the selection as soon as it is reached', async () => {
    await mouse.drag(at([1], 4), at([2], 0));
    // The end is at 1, behind the divider, although the pointer only reached the place before it.
    expect(editor.state.selection).toEqual({ start: position([1], 4), end: position([2], 1) });
  });
});

describe('the second button of a mouse', () => {
  const menus: { isForField: boolean; isOwn: boolean }[] = [];
  const note = (event: Event) => {
    // `isOwn` has to be read before the next line, which prevents the default itself to keep the
    // browser's menu from opening in the test.
    menus.push({ isForField: event.target === document.activeElement, isOwn: event.defaultPrevented });
    event.preventDefault();
  };
  beforeEach(() => {
    menus.length = 0;
    window.addEventListener('contextmenu', note);
  });
  afterEach(() => window.removeEventListener('contextmenu', note));

  // The press at [1], 9 lies outside the first selection, so the caret moves there. In the second
  // it falls within "comes", which stays selected.
  test.each([
    ['in another block, with the caret there', selectionIn([0], 0, 6), caretAt([1], 9)],
    ['in selected words, which stay so', selectionIn([1], 8, 13), selectionIn([1], 8, 13)],
  ])('has the browser’s menu for a field %s', async (_, before, after) => {
    editor.state.selection = before;
    await nextFrame();
    await mouse.click(at([1], 9), { button: 'right' });
    expect([editor.state.selection, menus]).toEqual([after, [{ isForField: true, isOwn: false }]]);
    // After the menu, once some time has passed, an ordinary click must reach the text again and
    // set the caret.
    await pass(300);
    await mouse.click(at([0], 2));
    expect(editor.state.selection).toEqual(caretAt([0], 2));
  });

  test('has it also where letters are of several kinds', async () => {
    editor.close();
    const delta = [{ insert: 'a ' }, { insert: 'bold word', attributes: { bold: true } }];
    editor = showEditor([block('paragraph', 'above'), { type: 'paragraph', data: { delta } }]);
    // The first piece, "a ", has two letters, so offset 5 lies within the bold one, which is drawn
    // separately.
    await mouse.click(at([1], 5), { button: 'right' });
    expect([editor.state.selection, menus]).toEqual([caretAt([1], 5), [{ isForField: true, isOwn: false }]]);
  });

  test('means what is selected also between its lines, and beside them', () => {
    editor.state.selection = { start: position([0], 2), end: position([3], 5) };
    const { x, y } = at([1], 4);
    const { top } = editor.geometry.caretRect(position([1], 0))!;
    const [before, beside, behind] = [at([0], 1), at([0], 10), at([3], 7)];
    // In order: within a selected line, just above it between two blocks, 60 pixels beside the end
    // of the heading, before the start at 2, and behind the end at 5.
    const points = [{ x, y }, { x, y: top - 2 }, { x: beside.x + 60, y: beside.y }, before, behind];
    const service = editor.state.services.get(EditorServiceKeys.selectionService)!;
    expect(points.map((point) => service.isAmongSelected(point))).toEqual([true, true, true, false, false]);
  });

  test('has a menu of the editor’s own for several blocks', async () => {
    vi.useRealTimers();
    // As in the app it stands within the stack that shows the menu: a page beside it would cover it.
    const leave = showInTest(<div ref={(stackPage) => stackPage?.append(editor.place)} />);
    await expect.poll(() => editor.place.parentElement).not.toBe(document.body);
    editor.state.selection = { start: position([0], 6), end: position([3], 5) };
    await mouse.click(at([1], 9), { button: 'right' });
    expect(menus).toEqual([{ isForField: false, isOwn: true }]);
    await expect.element(page.getByRole('button', { name: 'Paste' })).toBeVisible();
    await page.getByRole('button', { name: 'Cut' }).click();
    // Cutting from [0], 6 to [3], 5 leaves "Moving" and " room", which join in the first block.
    await expect.poll(() => editor.state.getNodeAtPath([0])!.delta!.toPlainText()).toBe('Moving room');
    leave();
  });
});

test('a mouse means the nearest line from beside the text, and whole words after a double click', async () => {
  // The wide page leaves room on both sides of the text, for the clicks at 20 and 1180.
  await page.viewport(1200, 800);
  await nextFrame();
  const line = at([1], 0);
  await mouse.click({ x: 20, y: line.y });
  expect(editor.state.selection).toEqual(caretAt([1]));
  await mouse.click({ x: 1180, y: line.y });
  expect(editor.state.selection).toEqual(caretAt([1], 23));

  // A second later, so that the clicks before do not count towards this double click.
  const time = Date.now() + 1000;
  await mouse.click(at([1], 5), { time });
  await mouse.drag(at([1], 5), at([1], 10), { time: time + 100 });
  // The double click takes "van", 4 to 7. The drag ends inside "comes", at 10, and takes in the
  // whole word up to 13.
  expect(editor.state.selection).toEqual(selectionIn([1], 4, 13));
  await page.viewport(414, 896);
});

test('handles stand at the ends of the selection, also where the app runs from right to left', async () => {
  editor.close();
  editor = showEditor([block('paragraph', 'שלום עולם')], { layoutDirection: 'rtl' });
  await finger.tap(at([0], 2), [0, 100]);
  // "left" names the handle at the start and "right" the one at the end, not sides of the screen:
  // here offset 0 stands to the right of offset 4. The first word has four letters.
  for (const [type, offset] of [
    ['left', 0],
    ['right', 4],
  ] as const) {
    expect((await handle(type)).x).toBeCloseTo(editor.geometry.caretRect(position([0], offset))!.left);
  }
});

test('the caret shows in the frame after a change, also after one above it', async () => {
  await editor.state.updateSelectionWithReason(caretAt([1], 4), { reason: 'uiEvent' });
  await nextFrame();
  const caret = () => document.querySelector('[data-mark=caret]')!.getBoundingClientRect();
  const line = () => editor.geometry.caretRect(position([1], 4))!;
  // The drawn caret begins one pixel left of the measured place. With 0 digits, `toBeCloseTo`
  // allows less than half a pixel of difference.
  expect(caret().left + 1).toBeCloseTo(line().left, 0);
  expect(caret().top).toBeCloseTo(line().top, 0);
  // Changes the heading above and leaves the selection alone. Its 150 letters take more lines and
  // push the paragraph down, so the caret has to follow a change of layout only.
  editor.state.document.root.childAt(0)!.updateAttributes({ delta: [{ insert: 'long '.repeat(30) }] });
  await nextFrame();
  await nextFrame();
  expect(caret().top).toBeCloseTo(line().top, 0);
});
