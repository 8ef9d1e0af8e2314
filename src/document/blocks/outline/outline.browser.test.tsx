/*
 * Runs the outline in a real browser, since reading direction and scrolling need an actual layout.
 * The tests open an editor with stored blocks, then look at the entries drawn in the nav element,
 * at where letters stand, and at the caret after a tap.
 */
import { afterEach, expect, test } from 'vitest';
import { createTransaction } from '~/editor/core/editor_state.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { showEditor } from '~/editor/services/testing/show_editor.tsx';
import { block, bullet, heading } from '~/editor/services/testing/stored_blocks.ts';

let editor: ReturnType<typeof showEditor>;
// The editor is shared through the variable above, so each test has to open its own before this
// closes it.
afterEach(() => editor.close());

const outline = { type: 'outline' };
const entries = () =>
  [...document.querySelectorAll<HTMLElement>('nav button')].map((entry) => entry.textContent);

test('follows the headings while they are written, except those that stand in other blocks', async () => {
  // The first heading is empty and the other lies within a bullet, so neither gives an entry and
  // the hint is shown.
  editor = showEditor([outline, heading(''), bullet('a', heading('within'))]);
  const { state } = editor;
  expect(document.querySelector('article')!.textContent).toContain('Add headings');
  const write = createTransaction(state);
  write.insertText(state.document.root.childAt(1)!, 0, 'Paint');
  state.apply(write);
  await expect.poll(entries).toEqual(['Paint']);
  // Undoing empties the heading again, which has to take its entry away.
  state.undoManager.undo();
  await expect.poll(entries).toEqual([]);
});

test.each([
  ['a heading', [outline, heading('متى؟!')], 'nav bdi', 'rtl'],
  ['the hint without headings', [block('paragraph', 'متى؟!'), outline], 'article bdi', 'ltr'],
])('%s is read in its own direction', (_, blocks, place, direction) => {
  editor = showEditor(blocks);
  const text = document.querySelector(place)!.firstChild as Text;
  const leftOf = (offset: number) => {
    const letter = document.createRange();
    letter.setStart(text, offset);
    letter.setEnd(text, offset + 1);
    return letter.getBoundingClientRect().left;
  };
  // Compares the outer edges of the text. The closing "!" of the Arabic heading has no direction
  // of its own and goes where the surrounding direction puts it: to the far left if the text is
  // read from the right.
  expect(leftOf(text.length - 1) < leftOf(0)).toBe(direction === 'rtl');
});

test.each([false, true])(
  'a tap leads to the heading, where the page scrolls by itself (%s)',
  async (shrinkWrap) => {
    const lines = Array.from({ length: 200 }, (_, index) => block('paragraph', `line ${index}`));
    // The lines below the heading leave room to scroll it up to the middle. With the outline at 0
    // and the lines at 1 to 200, the heading is at 201, and 3 is the length of "Far".
    editor = showEditor([outline, ...lines, heading('Far'), ...lines], { shrinkWrap });
    document.querySelector<HTMLElement>('nav button')!.click();
    const { state, geometry, scroll } = editor;
    expect(state.selection).toEqual(caretAt([201], 3));
    const middle = () => {
      const { top, bottom } = geometry.caretRect(state.selection!.end)!;
      return (top + bottom) / 2;
    };
    const { top, bottom } = scroll.visiblePart;
    // Polled, because the jump is repeated in the next frame once more has been drawn.
    await expect.poll(() => Math.abs(middle() - (top + bottom) / 2)).toBeLessThan(10);
  },
);
