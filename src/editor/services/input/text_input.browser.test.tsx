/*
 * Runs the editor in a real browser and drives its hidden text field as a keyboard, a phone or a
 * screen reader would, then compares the blocks' texts, the selection, the focus and the place of
 * the field. Each test opens an editor of its own into one shared variable, and the helpers read
 * that variable whenever they are called. Where the screen follows a change only later, a test
 * waits for a frame or polls before it measures. The last group does the same with texts so long
 * that the field holds a stretch of them.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { runBlockAction } from '~/document/block_actions/run_block_action.ts';
import { blockTypes } from '~/document/blocks/block_types.ts';
import { createTransaction } from '~/editor/core/editor_state.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { caretAt, position, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { convertBlockTo } from '../../commands/convert_block.ts';
import {
  commit,
  compose,
  deleteBySoftKeyboard,
  EditorOnScreen,
  nextFrame,
} from '../../commands/testing/editor_on_screen.tsx';
import { EditorServiceKeys } from '../editor_service_keys.ts';
import { selectionExtraInfo } from '../selection/selection_extra_info.ts';
import { block, heading } from '../testing/stored_blocks.ts';

let editor: EditorOnScreen;
// Closes only the editor that the variable holds last. A test that opens a second one has to close
// the first itself.
afterEach(() => {
  editor.close();
  document.body.replaceChildren();
});

const hasFocus = () => document.activeElement === editor.field;
const keyboard = () => editor.state.services.get(EditorServiceKeys.keyboardService)!;

test('a screen reader finds the field, and enters it at the first letter', async () => {
  editor = new EditorOnScreen([paragraph('a')]);
  expect(page.getByRole('textbox', { name: 'Text' }).element()).toBe(editor.field);
  editor.field.focus();
  expect(editor.state.selection).toEqual(caretAt([0]));
});

test('the field’s caret moves with each block, or a screen reader wouldn’t read it', async () => {
  editor = new EditorOnScreen(['one', 'other', '', '', 'last'].map((text) => paragraph(text)));
  const places: number[] = [];
  for (const [block, text] of editor.texts.entries()) {
    await editor.select(caretAt([block], 0));
    places.push(editor.field.selectionEnd);
    document.execCommand('insertText', false, 'x');
    expect(editor.texts[block]).toBe(`x${text}`);
    // Typing has moved the caret behind the x. Back at the start, the next block's start would be
    // the same place in the field, which is the case where `put` adds or removes its further
    // blank.
    await editor.select(caretAt([block], 0));
  }
  // The first block has none before it: `places[-1]` is undefined, so the comparison begins to
  // count with the second.
  for (const [block, place] of places.entries()) expect(place).not.toBe(places[block - 1]);
});

/** The letters of the field, line by line. It lays them out like any other element. */
function linesInField(): DOMRect[] {
  const { field } = editor;
  const copy = document.body.appendChild(document.createElement('div'));
  // A range can't measure the letters within a textarea, so a plain element with the same computed
  // style and the same text is measured in its stead.
  for (const property of getComputedStyle(field)) {
    copy.style.setProperty(property, getComputedStyle(field).getPropertyValue(property));
  }
  const { left, top } = field.getBoundingClientRect();
  // The box that was measured already includes the field's `translate`. Copied along, it would
  // move the copy a second time.
  copy.style.cssText += `; translate: none; inset: ${top}px auto auto ${left}px`;
  copy.textContent = field.value;
  const range = document.createRange();
  range.selectNodeContents(copy);
  // The boxes have to be taken while the copy is in the page: an element outside it has none.
  const lines = [...range.getClientRects()];
  copy.remove();
  return lines;
}

const long = 'many words that fill more than a single line of the phone, '.repeat(3);
const rich = (...delta: object[]) => ({ type: 'paragraph', data: { delta } });

// `looksOf` gives up where the runs of a text differ in font. A colour leaves the font as it is,
// so even the marked words in the last row still count as letters of one kind.
test.each<[string, NodeJson]>([
  ['a paragraph', paragraph(long.trim())],
  ['a heading', heading(long.trim())],
  ['a centred list item', { type: 'bulleted_list', data: { delta: [{ insert: 'one' }], align: 'center' } }],
  ['a text that runs to the left', paragraph('שלום עולם')],
  ['marked words', rich({ insert: 'a ' }, { insert: 'red', attributes: { font_color: '0xffff0000' } })],
])('the field’s letters lie beneath those of %s', async (_, block) => {
  editor = new EditorOnScreen([paragraph(long), block]);
  const end = editor.texts[1]!.length;
  // A font that arrives between two measurements would change the width of the letters, and with
  // it the place of the caret.
  await document.fonts.ready;
  const check = async () => {
    await editor.select(caretAt([1], end));
    await nextFrame();
    const geometry = editor.state.services.get(EditorServiceKeys.geometry)!;
    const caret = geometry.caretRect({ path: [1], offset: end })!;
    const isRtl = geometry.textDirection(editor.state.getNodeAtPath([1])!) === 'rtl';
    const middle = caret.top + caret.height / 2;
    // Of all boxes only those on the caret's line count, whose middle is less than 5 pixels from
    // the caret's. The caret is at the text's end, so the outermost edge there must meet it: the
    // right one, or the left one in a text that runs to the left.
    const lastLine = linesInField().filter(({ top, height }) => Math.abs(top + height / 2 - middle) < 5);
    const ends = lastLine.map(({ left, right }) => (isRtl ? left : right));
    expect(isRtl ? Math.min(...ends) : Math.max(...ends)).toBeCloseTo(caret.left, 0);
  };
  await check();
  // These two steps put a further blank before the text.
  await editor.select(caretAt([0], end));
  // The field's caret now goes back to 2, behind both blanks, so the return to the other block
  // moves it to `end` + 2. Without this step it would stand there already, and `put` would take
  // the further blank away again before the check.
  await editor.select(caretAt([0], 0));
  await check();
});

test('where letters are of several kinds, the field stands beside the caret', async () => {
  editor = new EditorOnScreen([rich({ insert: 'a ' }, { insert: 'bold', attributes: { bold: true } })]);
  await editor.select(caretAt([0], 6));
  await nextFrame();
  const field = editor.field.getBoundingClientRect();
  const caret = document.querySelector('[data-mark=caret]')!.getBoundingClientRect();
  expect(field.left).toBeCloseTo(caret.left + 1, 0);
  // Beside the caret `placeField` writes the whole inline style anew, with a place and a height
  // only. Width and opacity are then those of the stylesheet.
  expect([field.width, getComputedStyle(editor.field).opacity]).toEqual([1, '0']);
});

test('in code the field lies behind the caret’s line, and stays while one writes there', async () => {
  editor = new EditorOnScreen([block('code', 'one\ntwo\nthree')]);
  await editor.select(caretAt([0], 5));
  const away = () => {
    const caret = document.querySelector('[data-mark=caret]')!.getBoundingClientRect();
    return Math.abs(editor.field.getBoundingClientRect().top - caret.top);
  };
  await expect.poll(away).toBeLessThan(1);
  // In code the field takes its left edge from the block and only its top from the caret, so a
  // typed letter mustn't move it sideways. Offset 5 is behind the "t" of the second line.
  const { left } = editor.field.getBoundingClientRect();
  await commit('x');
  await nextFrame();
  expect([away() < 1, editor.field.getBoundingClientRect().left]).toEqual([true, left]);
  await userEvent.keyboard('{ArrowDown}');
  await nextFrame();
  expect(away()).toBeLessThan(1);
});

test('a word is marked as long as it is being composed', async () => {
  editor = new EditorOnScreen([paragraph('ab')]);
  await editor.select(caretAt([0], 1));
  const marked = () =>
    [...document.querySelectorAll('[class*=_composed_]')].map((mark) => {
      const { left, right } = mark.getBoundingClientRect();
      return [left, right].map(Math.round);
    });
  const between = (...offsets: number[]) => {
    const geometry = editor.state.services.get(EditorServiceKeys.geometry)!;
    // One pair in a list, as `marked` gives one pair for each marked element: the comparison also
    // fails when the word is marked in several pieces.
    return [offsets.map((offset) => Math.round(geometry.caretRect({ path: [0], offset })!.left))];
  };
  // The caret stands behind the first of the two sounds, at 3 in the field's ' aにほb'. The word
  // doesn't end there, so `composedStretch` looks for it backwards from the caret, finds it at 2
  // to 4, and gives 1 to 3 without the blank.
  await compose('にほ', undefined, 1);
  await nextFrame();
  expect(marked()).toEqual(between(1, 3));
  await compose('にほん');
  await nextFrame();
  expect(marked()).toEqual(between(1, 4));
  await commit('日本');
  await nextFrame();
  expect(marked()).toEqual([]);
});

test('the focus comes with a gesture, goes with the selection, and waits while a menu is open', async () => {
  editor = new EditorOnScreen([paragraph('a')]);
  const search = document.body.appendChild(document.createElement('input'));
  await editor.state.updateSelectionWithReason(caretAt([0]), {
    reason: 'uiEvent',
    extraInfo: { [selectionExtraInfo.doNotAttachTextService]: true },
  });
  expect(hasFocus()).toBe(false);
  await editor.select(caretAt([0], 1));
  expect(hasFocus()).toBe(true);

  // Two menus hold the focus at once. The first release is called twice and must count once, or it
  // would end the second hold as well: only the last one that is let go brings the focus back.
  const releases = [keyboard().keepFocus(), keyboard().keepFocus()];
  search.focus();
  expect(editor.state.selection).toEqual(caretAt([0], 1));
  releases[0]!();
  releases[0]!();
  expect(hasFocus()).toBe(false);
  releases[1]!();
  expect(hasFocus()).toBe(true);

  keyboard().closeKeyboard();
  expect([hasFocus(), editor.state.selection]).toEqual([false, caretAt([0], 1)]);
  keyboard().focus();
  // The child of the body around the field. The search input is a child of the body too, so it can
  // still take the focus while the field's side of the page is inert.
  const host = editor.field.closest<HTMLElement>('body > *')!;
  host.inert = true;
  search.focus();
  expect(editor.state.selection, 'beneath a further page').toEqual(caretAt([0], 1));
  // With the page live again and no dialog around the search input, the focus isn't lent to
  // anything. The same step as before now ends the selection.
  host.inert = false;
  keyboard().focus();
  search.focus();
  expect(editor.state.selection).toBeNull();
});

// The rows lose the focus in different ways. A click begins with a mousedown, which `listen` can
// stop; `focus()` sends none, so in the last row the field must get back what it has already lost.
// `force` lets the click go to a button that is disabled.
test.each([
  ['pressed by a finger', '<button>Bold</button>', () => userEvent.click(page.getByText('Bold'))],
  [
    'greyed out',
    '<button disabled>Bold</button>',
    () => userEvent.click(page.getByText('Bold'), { force: true }),
  ],
  [
    'pressed by a screen reader',
    '<button>Bold</button>',
    () => (page.getByText('Bold').element() as HTMLElement).focus(),
  ],
])('a button for the text leaves the focus there, %s', async (_, button, press) => {
  editor = new EditorOnScreen([paragraph('a')]);
  await editor.select(caretAt([0], 1));
  const tools = document.body.appendChild(document.createElement('div'));
  // The mark is on the element around the button, which is enough, as `isTextTool` looks through
  // all elements above the target.
  tools.dataset.textTools = '';
  tools.style.cssText = 'position: fixed';
  tools.innerHTML = button;
  await press();
  expect([hasFocus(), editor.state.selection]).toEqual([true, caretAt([0], 1)]);
});

test('the tab key never leads out of the text, and Escape does', async () => {
  editor = new EditorOnScreen([paragraph('a'), paragraph('b')]);
  await editor.select({ start: { path: [0], offset: 0 }, end: { path: [1], offset: 1 } });
  await userEvent.keyboard('{Tab}');
  expect(hasFocus()).toBe(true);
  await userEvent.keyboard('{Escape}');
  expect([hasFocus(), editor.state.selection]).toEqual([false, null]);
});

test('who comes back by a key goes on at the same letter, wherever it stands now', async () => {
  editor = new EditorOnScreen([paragraph('a'), paragraph('bcd')]);
  await editor.select(caretAt([1], 2));
  await userEvent.keyboard('{Escape}');
  const transaction = createTransaction(editor.state);
  transaction.insertNode([0], paragraphNode());
  // Escape has left no selection, and the change mustn't set one, so that it is the focus that
  // brings the caret back. The new block moves 'bcd' from path 1 to path 2, so the remembered
  // place has to follow its block.
  editor.state.apply(transaction, { updateSelection: false });
  editor.field.focus();
  expect(editor.state.selection).toEqual(caretAt([2], 2));
});

test('a text that is only read can be selected with keys, and hears no others', async () => {
  editor = new EditorOnScreen([paragraph('ten'), paragraph('four')]);
  await userEvent.keyboard('abc{ArrowDown}');
  expect([editor.texts, editor.state.selection]).toEqual([['ten', 'four'], null]);
  await userEvent.keyboard('{Control>}a{/Control}');
  expect(editor.state.selection).toEqual({ start: position([0]), end: position([1], 4) });
  expect(hasFocus()).toBe(true);
});

test('what was just done without a caret is taken back by keys, until one presses elsewhere', async () => {
  editor = new EditorOnScreen([paragraph('a'), block('callout', 'b')]);
  await editor.select(caretAt([0], 1));
  await userEvent.keyboard('!');
  // Ends the step of the typed "!", so that the duplicate is a step of its own. The keys then
  // undo, redo and undo the duplicate, and only the fourth takes the "!" back.
  editor.state.undoManager.seal();
  editor.state.selection = null;
  const duplicate = () => runBlockAction(editor.state, editor.state.document.root.childAt(1)!, 'duplicate');
  duplicate();
  const texts = [];
  for (const key of ['z', 'y', 'z', 'z']) {
    await userEvent.keyboard(`{Control>}${key}{/Control}`);
    texts.push(editor.texts.join(' '));
  }
  expect(texts).toEqual(['a! b', 'a! b b', 'a! b', 'a b']);
  editor.state.selection = null;
  duplicate();
  // There is no caret here either, as before the first round of keys. The press on the body is the
  // difference, and after it Ctrl+Z leaves the duplicate where it is.
  document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(editor.texts).toEqual(['a', 'b', 'b']);
});

test('after Escape keys come back to where one was, until one goes elsewhere', async () => {
  editor = new EditorOnScreen([paragraph('one two'), paragraph('three')]);
  const beside = document.body.appendChild(document.createElement('button'));
  // Selected backwards, from 7 to 4. After Escape the writing goes on at the later of the two ends
  // and replaces nothing: ' or more' comes behind 'two'.
  await editor.select({ start: { path: [0], offset: 7 }, end: { path: [0], offset: 4 } });
  await userEvent.keyboard('{Escape} or more{Escape}{ArrowDown}{End}!{Escape}{Backspace}?');
  expect(editor.texts).toEqual(['one two or more', 'three?']);
  // The end of this selection is the start of the second block, so the words typed after Escape go
  // there, and both blocks stay apart.
  await editor.select({ start: { path: [0], offset: 4 }, end: { path: [1], offset: 0 } });
  await userEvent.keyboard('{Escape}at least ');
  expect(editor.texts).toEqual(['one two or more', 'at least three?']);
  // Escape, then Tab leads out of the text.
  await userEvent.keyboard('{Escape}{Tab}');
  expect(document.activeElement).toBe(beside);
  // Nothing has the focus now, as after Escape, but the button had it in between. The place in the
  // text is given up by then, and the letters go nowhere.
  beside.blur();
  await userEvent.keyboard('lost');
  expect([editor.texts.join(), editor.state.selection]).toEqual(['one two or more,at least three?', null]);
});

test('after Escape Shift+Tab leads to what stands before the text, and Tab into it again', async () => {
  editor = new EditorOnScreen([paragraph('one')]);
  const before = document.createElement('button');
  document.body.prepend(before);
  await editor.select(caretAt([0], 1));
  await userEvent.keyboard('{Escape}{Shift>}{Tab}{/Shift}');
  expect(document.activeElement).toBe(before);
  await userEvent.keyboard('{Tab}');
  expect(hasFocus()).toBe(true);
});

test('after a search of the browser’s one writes on at the words that it has found', async () => {
  editor = new EditorOnScreen([paragraph('Alpha apples'), paragraph('Beta bananas')]);
  await editor.select(caretAt([0], 5));
  editor.field.blur();
  const texts = document.createTreeWalker(document.querySelector('article')!, NodeFilter.SHOW_TEXT);
  // The loop needs no body: it leaves the walker at the text node of the second paragraph, whose
  // offsets 5 to 12 are 'bananas'.
  while (texts.nextNode()?.textContent !== 'Beta bananas');
  getSelection()!.setBaseAndExtent(texts.currentNode, 5, texts.currentNode, 12);
  await userEvent.keyboard('{Escape}yes');
  expect(editor.texts).toEqual(['Alpha apples', 'Beta yes']);
  editor.field.blur();
  // Now the browser has nothing selected, so the keys must fall back on the last caret, behind
  // 'yes': Backspace and "t" make it 'yet'.
  getSelection()!.removeAllRanges();
  await userEvent.keyboard('{Backspace}t');
  expect(editor.texts).toEqual(['Alpha apples', 'Beta yet']);
});

test('a tap gives the focus anew when no soft keyboard is up', async () => {
  const viewport = window.visualViewport!;
  const height = vi.spyOn(viewport, 'height', 'get');
  const showKeyboard = (keyboard: number) => {
    // The visible part of the window is what the keyboard leaves of it. The resize event announces
    // the new height, as a browser does when a keyboard opens or closes.
    height.mockReturnValue(innerHeight - keyboard);
    viewport.dispatchEvent(new Event('resize'));
  };
  editor = new EditorOnScreen([paragraph('a')]);
  await editor.select(caretAt([0]));
  const entered = vi.fn();
  editor.field.addEventListener('focus', entered);
  // A phone shows none for a focus that came by itself, and a person can put it away.
  keyboard().focus();
  // The field had the focus before the call. An element that has it gets no focus event from
  // `focus()` alone, so this one shows that the field was left first.
  expect(entered).toHaveBeenCalledTimes(1);
  showKeyboard(300);
  keyboard().focus();
  expect(entered).toHaveBeenCalledTimes(1);
  showKeyboard(0);
  keyboard().focus();
  expect(entered).toHaveBeenCalledTimes(2);
  // Each new entry takes the focus away for a moment. The caret must survive that, although a blur
  // otherwise can end the selection.
  expect(editor.state.selection).toEqual(caretAt([0]));
  height.mockRestore();
});

test('a caret that the keyboard moves in the field moves in the text', async () => {
  editor = new EditorOnScreen([paragraph('abcd')]);
  await editor.select(caretAt([0], 4));
  editor.field.setSelectionRange(3, 3);
  await nextFrame();
  // Place 3 in the field is offset 2 in the text, because the blank at the front counts in the
  // field.
  expect(editor.state.selection).toEqual(caretAt([0], 2));
  await commit('x');
  await editor.checkScreen();
  expect(editor.texts).toEqual(['abxcd']);
});

test('the caret follows the keyboard also where the text stays as it is', async () => {
  editor = new EditorOnScreen([paragraph('hello a')]);
  await editor.select(caretAt([0], 3));
  // Places 1 to 6 in the field are the word 'hello' behind the blank. The same word is put in its
  // place each time, so no edit of the text carries the caret along, and its move has to be
  // noticed by itself.
  const word = { replacementStart: 1, replacementEnd: 6 };
  // The phone takes the word up, lets the caret move in it, and puts the same in its place.
  await compose('hello', word, 3);
  await compose('hello', word, 1);
  await editor.checkScreen();
  expect(editor.state.selection).toEqual(caretAt([0], 1));
  await commit('hello');
  await userEvent.keyboard('X');
  await editor.checkScreen();
  expect(editor.texts).toEqual(['helloX a']);

  // The "a" behind 'helloX ' is typed over with another "a". The text stays equal here too, yet
  // the selection from 7 to 8 must become a caret at 8.
  await editor.select(selectionIn([0], 7, 8));
  await userEvent.keyboard('a');
  expect(editor.state.selection).toEqual(caretAt([0], 8));
  await editor.checkScreen();
});

test.each<[string, readonly (readonly string[])[], readonly string[]]>([
  [
    'also where no blank parts them',
    [
      ['に', 'にほ', 'にほん', '日本'],
      ['ご', '語'],
    ],
    ['日本語', '日本', ''],
  ],
  [
    'without the letters that stood there meanwhile',
    [
      ['n', 'ni', 'ni hao', 'ni hao shi', '你好世'],
      ['jie', '界'],
    ],
    ['你好世界', '你好世', ''],
  ],
  [
    'without what a dictation had misheard',
    [
      ['I', 'I kneed', 'I need too', 'I need two cups'],
      [' and', ' and then milk'],
      ['!', '!'],
    ],
    ['I need two cups and then milk!', 'I need two cups and then milk', 'I need two cups', ''],
  ],
])('composed words are taken back one by one, %s', async (_, words, seen) => {
  editor = new EditorOnScreen([paragraph('')]);
  await editor.select(caretAt([0]));
  for (const word of words) {
    for (const letters of word) await compose(letters);
    await commit(word.at(-1)!);
  }
  const texts = [editor.texts[0]];
  // Goes on until no step is left, so the list of texts also proves how many steps there were: one
  // for each committed word, however many sounds or guesses came before it.
  while (editor.state.undoManager.undoStack.length > 0) {
    await userEvent.keyboard('{Control>}z{/Control}');
    texts.push(editor.texts[0]);
  }
  expect(texts).toEqual(seen);
});

test('a word that is being composed can be read on the ground that the input method gives it', async () => {
  editor = new EditorOnScreen([paragraph('')]);
  await editor.select(caretAt([0]));
  await compose('にほ');
  await nextFrame();
  const { field } = editor;
  const { left, top, height } = field.getBoundingClientRect();
  // Otherwise it is never pressed.
  field.style.pointerEvents = 'auto';
  // The `textContent` of a textarea doesn't follow what is typed into it. That the word is found
  // here means that an element of the page lies above the field and is what one sees.
  expect(document.elementFromPoint(left + 4, top + height / 2)?.textContent).toBe('にほ');
});

test.each([
  ['field', '<input />'],
  ['button', '<button type="button">Rename</button>'],
])('an undo in a %s over the text leaves the text alone', async (_, element) => {
  editor = new EditorOnScreen([paragraph('')]);
  await editor.select(caretAt([0]));
  await userEvent.keyboard('words');
  // The dialog doesn't contain the field, so `isLentTo` counts the focus as lent and the text may
  // keep its selection. The undo keys must still go by the element that has the focus.
  document.body.insertAdjacentHTML('beforeend', `<div role="dialog">${element}</div>`);
  document.querySelector<HTMLElement>('[role="dialog"] > *')!.focus();
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(editor.texts).toEqual(['words']);
});

test('a key that is held goes on moving, undoing and redoing, but switches nothing on and off', async () => {
  editor = new EditorOnScreen([paragraph('')]);
  await editor.select(caretAt([0]));
  await userEvent.keyboard('a b c d');
  // The typed words make four steps, each with the blank behind it. Four undos empty the text, and
  // three redos bring back 'a b c ' without the "d".
  await userEvent.keyboard('{Control>}{z>4/}{/Control}');
  expect(editor.texts).toEqual(['']);
  await userEvent.keyboard('{Control>}{y>3/}{/Control}');
  expect(editor.texts).toEqual(['a b c ']);
  editor.close();
  editor = new EditorOnScreen([paragraph('abcd')]);
  await editor.select(caretAt([0], 4));
  await userEvent.keyboard('{ArrowLeft>3/}{Control>}{b>3/}{/Control}');
  expect(editor.state.selection).toEqual(caretAt([0], 1));
  expect(editor.state.toggledStyles.state).toEqual({ bold: true });
});

test('the caret goes up and down by the lines on the screen, and keeps its column', async () => {
  const long = 'many words that fill more than a single line of the phone, '.repeat(2);
  editor = new EditorOnScreen([paragraph(long), paragraph('ab'), paragraph(long)]);
  const offset = 12;
  await editor.select(caretAt([0], offset));
  const places: unknown[] = [];
  // Both long paragraphs break into the same number of lines, so one is measured and doubled, and
  // 'ab' adds a single line.
  const lines = 2 * Math.round(document.querySelector('[class*="_text_"][dir]')!.clientHeight / 24) + 1;
  for (let line = 1; line < lines; line++) {
    await userEvent.keyboard('{ArrowDown}');
    await editor.checkScreen();
    places.push(editor.state.selection);
  }
  // Each press must reach a place of its own: a caret that stuck on a line, or came back to one,
  // would make the set smaller.
  expect(new Set(places.map((place) => JSON.stringify(place))).size).toBe(lines - 1);
  // Column 12 lies beyond 'ab', so the caret stops at its end, 2. The way back up still ends at
  // 12, which shows that the column was kept and not taken from the short line.
  expect(places).toContainEqual(caretAt([1], 2));
  for (let line = 1; line < lines; line++) await userEvent.keyboard('{ArrowUp}');
  expect(editor.state.selection).toEqual(caretAt([0], offset));
});

test('in code the phone corrects nothing, and elsewhere it does again', async () => {
  const source = { type: 'source', hasText: true, takesChildren: false, isMultiline: true };
  editor = new EditorOnScreen([paragraph('a'), block('source', 'b')], {
    blockTypes: [...blockTypes, source],
  });
  const corrections = () => {
    const { spellcheck, autocapitalize } = editor.field;
    return [spellcheck, autocapitalize, editor.field.getAttribute('autocorrect')];
  };
  await editor.select(caretAt([1], 1));
  expect(corrections()).toEqual([false, 'none', 'off']);
  // Enter adds a line feed to this block instead of a new block, as its type is multiline, and the
  // hyphens stay as they were typed.
  await userEvent.keyboard('-- {Enter}');
  expect(editor.texts).toEqual(['a', 'b-- \n']);
  await editor.select(caretAt([0], 1));
  expect(corrections()).toEqual([true, 'sentences', 'on']);
  expect(hasFocus()).toBe(true);
});

describe('long code, of which the field holds a part', () => {
  const code = Array.from({ length: 300 }, (_, line) => `  count += ${line}; // so far`).join('\n');
  const middle = code.indexOf('150');

  const open = async (start: number, end = start) => {
    editor = new EditorOnScreen([block('code', code)]);
    await editor.select(selectionIn([0], start, end));
  };

  const moveInField = async (start: number, end = start) => {
    editor.field.setSelectionRange(start, end);
    await nextFrame();
  };

  /** The code is this one, and the phone sees what stands around the selection. */
  const check = (text: string, start: number, end = start) => {
    expect(editor.texts[0]).toBe(text);
    expect(editor.state.selection).toEqual(selectionIn([0], start, end));
    const { value, selectionStart, selectionEnd } = editor.field;
    // Where the field's stretch begins in the whole text with its blank. With the caret at the
    // text's start this is 0 + 1 - 1 = 0, so the blank itself is the first letter of the stretch.
    const from = start + 1 - selectionStart;
    expect(value).toBe(` ${text}`.slice(from, from + value.length));
    expect(selectionEnd - selectionStart).toBe(end - start);
    // `suits` lets the field go on until fewer than 250 letters are left towards an edge, so 200
    // must be there at any time, or all that the text has. At offset 0 the caret still stands
    // behind the blank.
    expect(selectionStart).toBeGreaterThan(Math.min(start, 200));
    expect(value.length - selectionEnd).toBeGreaterThanOrEqual(Math.min(text.length - end, 200));
    expect(value.length).toBeLessThan(end - start + 2000);
  };

  test('wherever the caret goes, a word is composed there', async () => {
    await open(middle);
    let text = code;
    // Functions, because the text grows by two letters at each place and the field holds another
    // stretch each time: both lengths must be read just before the move.
    const places = [
      () => editor.select(caretAt([0], 0)),
      () => editor.select(caretAt([0], text.length)),
      () => editor.select(caretAt([0], middle)),
      () => moveInField(0),
      () => moveInField(editor.field.value.length),
    ];
    for (const goThere of places) {
      await goThere();
      // Read from the editor, as a place in the field, such as its very start, only tells where
      // its stretch began at that moment.
      const { offset } = editor.state.selection!.start;
      check(text, offset);
      await compose('にほ');
      await compose('にほん');
      await commit('日本');
      text = `${text.slice(0, offset)}日本${text.slice(offset)}`;
      check(text, offset + 2);
    }
  });

  test('what the phone mends at the field’s edges is mended in the code', async () => {
    await open(middle);
    const { value, selectionStart } = editor.field;
    // The code offset of the field's first letter. The first 1 is for the blank that the field's
    // text counts, the second takes it off again, as `code` has none.
    const from = middle + 1 - selectionStart - 1;
    const to = from + value.length;
    await compose('As', { replacementStart: 0, replacementEnd: 3 });
    await commit('As');
    expect(editor.texts[0]).toBe(`${code.slice(0, from)}As${code.slice(from + 3)}`);
    // 'As' has replaced three letters, so the code is one shorter and this is the same place as
    // before. The field can keep its stretch, whose last three letters are mended next.
    await editor.select(caretAt([0], middle - 1));
    const { length } = editor.field.value;
    await compose('near', { replacementStart: length - 3, replacementEnd: length });
    await commit('near');
    expect(editor.texts[0]).toBe(
      `${code.slice(0, from)}As${code.slice(from + 3, to - 3)}near${code.slice(to)}`,
    );
  });

  test('what is dictated stays in the field, for the phone to mend it', async () => {
    await open(middle);
    // 2500 letters, five times what the field keeps before a caret at least. Had it been filled
    // anew around the caret after the commit, the start of the dictation would be gone from it and
    // couldn't be replaced.
    const heard = 'and then count the boxes '.repeat(100);
    await commit(heard);
    const end = editor.field.selectionStart;
    const meant = heard.replaceAll('then', 'than');
    await compose(meant, { replacementStart: end - heard.length, replacementEnd: end });
    await commit(meant);
    expect(editor.texts[0]).toBe(code.slice(0, middle) + meant + code.slice(middle));
  });

  test('a Backspace that is held goes on beyond the lines in the field', async () => {
    await open(middle);
    // At first the field holds 500 letters before the caret and at most part of a line more. After
    // 330 deletions fewer than 200 of them would be left, so `check` passes only if the field was
    // filled anew on the way.
    for (let letter = 0; letter < 330; letter++) document.execCommand('delete');
    check(code.slice(0, middle - 330) + code.slice(middle), middle - 330);
  });

  test('a Backspace at the very start of the field takes the letter before', async () => {
    await open(middle);
    await moveInField(0);
    const { offset } = editor.state.selection!.start;
    await deleteBySoftKeyboard();
    check(code.slice(0, offset - 1) + code.slice(offset), offset - 1);
  });

  test('a selection is there as a whole, and all is selected for a phone that selects all it sees', async () => {
    await open(100, middle);
    check(code, 100, middle);
    await commit('x');
    const text = `${code.slice(0, 100)}x${code.slice(middle)}`;
    check(text, 101);
    // The field holds just a part of the code here. `read` takes a selection of its whole value
    // for one of the whole text, so the next word replaces everything.
    await moveInField(0, editor.field.value.length);
    expect(editor.state.selection).toEqual(selectionIn([0], 0, text.length));
    await commit('all');
    check('all', 3);
  });

  test('as a paragraph it is there as a whole', async () => {
    await open(middle);
    // The text is the same and far below 50,000 letters. Only its being code kept it in parts, so
    // the new type alone must bring all of it into the field.
    convertBlockTo(editor.state, 'paragraph');
    await nextFrame();
    expect(editor.field.value).toBe(` ${editor.texts[0]}`);
  });

  test('of a text that is one endless line, only a part is there', async () => {
    // 63,000 letters, which is over the limit for a whole text, and without a line feed to stop
    // at. The stretch is cut 5000 letters to each side of the caret, about 10,000 in all.
    const endless = 'words without an end '.repeat(3000);
    editor = new EditorOnScreen([block('paragraph', endless)]);
    await editor.select(caretAt([0], 30_000));
    expect(editor.field.value.length).toBeLessThan(11_000);
    await compose('ne');
    await commit('new');
    expect(editor.texts[0]).toBe(`${endless.slice(0, 30_000)}new${endless.slice(30_000)}`);
  });
});
