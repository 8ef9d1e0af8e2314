/*
 * Drives the clipboard commands, and the browser's own copy, cut and paste events, through an
 * editor that stands on a real page. Each test begins with the same three top blocks, though some
 * close that editor and open one with other blocks. Commands go through a replaced
 * `navigator.clipboard`, whose writes land in a variable that its reads give back; native events
 * carry a `DataTransfer` instead. Commands return before their clipboard work is done, so their
 * outcome is polled for rather than read at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { caretAt, position, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { currentMessage, dismissMessage } from '~/ui_kit/message_bar/messages.ts';
import type { CommandShortcutEvent } from '../services/keyboard/command_shortcut_event.ts';
import { blockWith, bullet } from '../services/testing/stored_blocks.ts';
import { cutCommand, pasteCommand, selectAllCommand } from './clipboard_commands.ts';
import { EditorOnScreen, nextFrame } from './testing/editor_on_screen.tsx';

let editor: EditorOnScreen;
/**
 * Outlives a single test, as nothing empties it in between. A test that pastes by command has to
 * cut first or replace `read`.
 */
let clipboard: ClipboardItem[] = [];
beforeEach(() => {
  editor = new EditorOnScreen([
    paragraph('Pack the kettle'),
    bullet('last', bullet('beneath')),
    paragraph('xyz'),
  ]);
  // Without a tap of a person the browser asks for nothing to copy.
  vi.spyOn(navigator.clipboard, 'write').mockImplementation(async (items) => {
    clipboard = items;
  });
  // Looks up `clipboard` at the time of the call, so a paste gets what the latest cut has stored.
  vi.spyOn(navigator.clipboard, 'read').mockImplementation(async () => clipboard);
});
afterEach(() => {
  // Also takes back the spies that single tests set for themselves.
  vi.restoreAllMocks();
  editor.close();
});

const run = (command: CommandShortcutEvent) => command.execute(editor.state);
/**
 * Whole blocks with attributes and children, where `editor.texts` would miss a bullet that came
 * back as a paragraph.
 */
const blocks = () => editor.state.document.toJson().document.children;

test('a button cuts blocks and puts them back as they were', async () => {
  const before = blocks();
  // From the first letter of 'last' to behind 'xyz'. The cut takes all three texts but leaves one
  // empty block, which the paste then fills.
  await editor.select({ start: position([1]), end: position([2], 3) });
  run(cutCommand);
  await expect.poll(() => editor.texts).toEqual(['Pack the kettle', '']);
  run(pasteCommand);
  await expect.poll(blocks).toEqual(before);
  await editor.checkScreen();
});

test('the browser itself copies, cuts and pastes in the text field', async () => {
  const field = document.querySelector('textarea')!;
  // One object serves the cut and the paste, so what the first writes is what the second reads.
  const clipboardData = new DataTransfer();
  const answer = (type: string) =>
    field.dispatchEvent(new ClipboardEvent(type, { clipboardData, cancelable: true, bubbles: true }));
  await editor.select(caretAt([0], 2));
  // `dispatchEvent` returns false once a listener has called `preventDefault`. True therefore
  // means that the editor left the event to the browser.
  expect(answer('copy'), 'nothing is selected').toBe(true);
  await editor.select({ start: position([0], 5), end: position([1, 0], 4) });
  expect(answer('cut')).toBe(false);
  expect(clipboardData.getData('text/plain')).toBe('the kettle\n• last\n    • bene');
  // 'Pack ' and the 'ath' left of 'beneath' become one block, so 'xyz' moves up from [2] to [1].
  expect(editor.texts).toEqual(['Pack ath', 'xyz']);
  await editor.select(caretAt([1], 2));
  expect(answer('paste')).toBe(false);
  // The caret splits 'xyz' after two letters: the first pasted line joins 'xy', and the last one
  // takes the 'z' behind it.
  await expect.poll(() => editor.texts).toEqual(['Pack ath', 'xythe kettle', 'last', 'benez']);
  await editor.checkScreen();
});

test('what is typed before a button has the clipboard stands behind what that brings', async () => {
  let give = (_: ClipboardItem[]) => {};
  vi.spyOn(navigator.clipboard, 'read').mockReturnValue(
    new Promise((resolve) => {
      // A promise runs its executor at once, so `give` is the real resolver before the command
      // asks for the clipboard.
      give = resolve;
    }),
  );
  await editor.select(caretAt([0], 5));
  run(pasteCommand);
  // A real key would let the browser copy for the tests after this one.
  document.execCommand('insertText', false, 'old ');
  give([new ClipboardItem({ 'text/plain': new Blob(['very '], { type: 'text/plain' }) })]);
  await expect.poll(() => editor.texts[0]).toBe('Pack very old the kettle');
  await editor.checkScreen();
  // 5 letters before the caret, 5 of 'very ' and 4 of 'old ' make 14: the caret stays behind what
  // was typed.
  expect(editor.state.selection).toEqual(caretAt([0], 14));
});

test('what the browser refuses to copy is not cut, and what it refuses to give replaces nothing', async () => {
  vi.spyOn(navigator.clipboard, 'write').mockRejectedValue(new Error('refused'));
  vi.spyOn(navigator.clipboard, 'read').mockRejectedValue(new Error('refused'));
  const told = vi.spyOn(console, 'warn').mockReturnValue();
  await editor.select(selectionIn([0], 0, 4));
  for (const command of [cutCommand, pasteCommand]) {
    // Forgets the calls of the command before but keeps the warning silent, so that one call is
    // expected each time.
    told.mockClear();
    run(command);
    await expect.poll(() => told.mock.calls).toHaveLength(1);
    await expect.poll(currentMessage).toBeTruthy();
    // Left standing, this message would satisfy the poll for the next command too.
    dismissMessage(currentMessage()!);
    await nextFrame();
    expect(editor.texts[0]).toBe('Pack the kettle');
  }
});

test('all is selected, from the first letter to the last', async () => {
  await editor.select(caretAt([1]));
  run(selectAllCommand);
  expect(editor.state.selection).toEqual({ start: position([0]), end: position([2], 3) });
});

test('what is folded away is copied with the rest', async () => {
  // Closes the editor from `beforeEach` before another takes its place in `editor`; `afterEach`
  // closes only the one that is held last.
  editor.close();
  const folded = blockWith('toggle_list', 'folded', { collapsed: true }, paragraph('hidden'));
  editor = new EditorOnScreen([paragraph('a'), folded]);
  await editor.select(caretAt([0]));
  run(selectAllCommand);
  run(cutCommand);
  await expect.poll(() => editor.texts).toEqual(['']);
  const text = await clipboard[0]!.getType('text/plain');
  expect(await text.text()).toBe('a\n• folded\n    hidden');
});

test('no number becomes another one on its way from a page into code', async () => {
  editor.close();
  editor = new EditorOnScreen([blockWith('code', 'rent: ', {})]);
  await editor.select(caretAt([0], 6));
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', '850900, 106');
  // Joined without their marks, the figures would read 850900 and 106. The struck 850 has to go,
  // and the raised 6 has to become the sign ⁶, since formatting wouldn't tell them apart in code.
  clipboardData.setData('text/html', '<p><del>850</del><ins>900</ins>, 10<sup>6</sup></p>');
  editor.field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true, bubbles: true }));
  await expect.poll(() => editor.texts).toEqual(['rent: 900, 10⁶']);
});
