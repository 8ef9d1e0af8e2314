/*
 * Shows the floating toolbar over real text and checks which buttons it offers, what they do and
 * where it stands. Selections are made with the reason `uiEvent`, as if by a person's gesture. The
 * last test is about a popover instead, asked for after its editor has closed. `editor` is shared
 * so that `afterEach` can close whatever a test has opened.
 */
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { position, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { nextFrame, showEditor } from '~/editor/services/testing/show_editor.tsx';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { drawSelectionToolbar } from './selection_toolbar.tsx';
import { openTextPopover } from './wide/open_text_popover.ts';

let editor: ReturnType<typeof showEditor>;
afterEach(() => editor.close());

test.each([
  ['rtl', ['Direction of the words', 'Left to right', 'Right to left']],
  ['ltr', []],
] as const)(
  'in an app that runs %s, selected words can be told their direction: %j',
  async (layoutDirection, names) => {
    editor = showEditor([paragraph('words')], { layoutDirection, floatingToolbar: drawSelectionToolbar });
    await editor.state.updateSelectionWithReason(selectionIn([0], 0, 5), { reason: 'uiEvent' });
    await expect.element(page.getByRole('button', { name: 'Select all' })).toBeVisible();
    // The pattern has to match all three labels: the first by "direction", the other two by
    // "right". It is a function because the buttons are looked up again after the tap.
    const directions = () => page.getByRole('button', { name: /direction|right/i }).elements();
    expect(directions().map((button) => button.getAttribute('aria-label'))).toEqual(names);
    if (names.length === 0) return;
    // The last one stands beyond the edge of the phone, and comes into sight.
    await userEvent.click(page.getByRole('button', { name: 'Right to left' }));
    expect(editor.state.getNodeAtPath([0])!.attributes.textDirection).toBe('rtl');
    // The tap hides the toolbar before it sets the direction, so no such button is left.
    expect(directions()).toEqual([]);
  },
);

test.each([
  ['at the upper edge', 0, 4],
  ['further down', 5, 9],
])('the menu covers none of the selected lines %s', async (_, from, to) => {
  // Forty lines leave plenty of text below both selections, each of which spans five paragraphs.
  const lines = Array.from({ length: 40 }, () => paragraph('Label the lamp crates'));
  editor = showEditor(lines, { floatingToolbar: drawSelectionToolbar });
  const selection = { start: position([from], 2), end: position([to], 5) };
  await editor.state.updateSelectionWithReason(selection, { reason: 'uiEvent' });
  const copy = page.getByRole('button', { name: 'Copy' });
  await expect.element(copy).toBeVisible();
  const menu = copy.element().parentElement!.getBoundingClientRect();
  const selected = editor.geometry.selectionRects(selection);
  // Guards the next check, which an empty list would pass as well.
  expect(selected).toHaveLength(5);
  // Two boxes overlap in height when each begins before the other ends. With a menu from 100 to
  // 140, a line from 140 to 160 only touches it and is not counted.
  expect(selected.filter(({ top, bottom }) => top < menu.bottom && bottom > menu.top)).toEqual([]);
});

test('a menu that comes only when its text has been left doesn’t open over what is there by then', async () => {
  editor = showEditor([paragraph('words')]);
  // Closed before the popover is asked for, which is the point of the test.
  editor.close();
  const hide = showInTest('Home');
  await expect.element(page.getByText('Home')).toBeVisible();
  const selection = selectionIn([0], 0, 5);
  void openTextPopover(editor.state, { selection, label: 'Link', surface: {}, draw: () => 'Address' });
  // Gives the popover a frame in which it could have appeared, so that finding nothing means
  // something.
  await nextFrame();
  expect(page.getByText('Address').query()).toBeNull();
  hide();
});
