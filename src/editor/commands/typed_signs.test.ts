/*
 * Types signs such as asterisks, hyphens and brackets into an editor without a screen and checks
 * what they turn into: styles, links, dashes, lists and other blocks. Text goes piece by piece
 * through applyTyping with the standard shortcuts, at the place where the selection ends. Undo is
 * checked as closely as the change itself, because a user must be able to get the bare signs back
 * and go on writing. The last group covers multiline blocks, where signs stay text and Tab, Enter
 * and Control+A work on lines.
 */
import { describe, expect, test } from 'vitest';
import type { BlockType } from '~/editor/core/block_type.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { applyTyping } from '../services/input/typing.ts';
import { editorWith } from '../services/testing/check_edit.ts';
import { block, bullet } from '../services/testing/stored_blocks.ts';
import { press, standardDispatcher } from './testing/press_key.ts';

/** A stretch of text; those with looks are written as [words, looks]. */
type Run = string | readonly [string, object];

const rich = (...runs: Run[]) =>
  runs.map((run) => (typeof run === 'string' ? { insert: run } : { insert: run[0], attributes: run[1] }));

/** Each piece arrives as the keyboard sends it: most send a sign alone, some together with a blank. */
function type(state: EditorState, pieces: Iterable<string>): void {
  // A string is taken apart into characters, an array keeps its pieces whole. So '* ' within an
  // array arrives as one text, while the string '* ' arrives as two.
  for (const text of pieces) {
    // Read anew for each piece, since the one before may have removed signs or moved the caret to
    // another block.
    const { offset } = state.selection!.end;
    applyTyping(state, standardDispatcher(state), { start: offset, end: offset, text });
  }
}

const textAt = (state: EditorState, path: readonly number[]) => state.getNodeAtPath(path)!.delta!.toJson();

const [bold, italic, code] = [{ bold: true }, { italic: true }, { code: true }];
const struck = { strikethrough: true };
const href = 'https://a.org/x_(y)';

describe('signs in a line', () => {
  test.each<[typed: string, Run[]]>([
    ['a *b c* d', ['a ', ['b c', italic], ' d']],
    ['a _b_ c', ['a ', ['b', italic], ' c']],
    ['**b** c', [['b', bold], ' c']],
    ['__b__ c', [['b', bold], ' c']],
    ['~b~ c', [['b', struck], ' c']],
    ['~~b~~ c', [['b', struck], ' c']],
    ['`b*c*` d', [['b*c*', code], ' d']],
    ['**a *b* c** d', [['a ', bold], ['b', { ...bold, ...italic }], [' c', bold], ' d']],
    ['a -- b', ['a — b']],
    ['wait--what', ['wait—what']],
    ['`a`/`b` c', [['a', code], '/', ['b', code], ' c']],
    ['（*a*） **-5 °C** b', ['（', ['a', italic], '） ', ['-5 °C', bold], ' b']],
    ['これは**重要**です', ['これは', ['重要', bold], 'です']],
    ['这是*重点*内容', ['这是', ['重点', italic], '内容']],
    ['นี่~~คำ~~นี้', ['นี่', ['คำ', struck], 'นี้']],
    ['a => b', ['a ⇒ b']],
    [`a [b c](${href}) d`, ['a ', ['b c', { href }], ' d']],
  ])('%s', (typed, runs) => {
    // The bullet beneath the line shows whether a change of the text leaves the children in place.
    const state = editorWith([paragraph('', bullet('child'))], caretAt([0]));
    type(state, typed);
    expect(textAt(state, [0])).toEqual(rich(...runs));
    expect(state.getNodeAtPath([0, 0])?.delta?.toPlainText()).toBe('child');
  });

  test.each([
    '2 * 3 * 4 = 24',
    'my_file_name',
    '** *',
    '[](https://a.org)',
    '[sic](see below)',
    '[a](javascript:b)',
    '---',
  ])('"a %s" stays as it is', (typed) => {
    const state = editorWith([paragraph('a ')], caretAt([0], 2));
    // Three hyphens arrive as one piece here, so that no two of them are typed by themselves; the
    // table above shows a pair becoming a dash.
    type(state, typed === '---' ? [typed] : typed);
    expect(textAt(state, [0])).toEqual(rich(`a ${typed}`));
  });

  test('a backslash before the sign keeps it, and goes', () => {
    const state = editorWith([paragraph('')], caretAt([0]));
    // String.raw keeps the backslashes as typed characters. Each stands before the sign that would
    // complete something: -\- leaves two hyphens, and [b](c.org\) leaves the letters of a link.
    type(state, String.raw`\*a\* -\- a-\-b =\> [b](c.org\)`);
    expect(textAt(state, [0])).toEqual(rich('*a* -- a--b => [b](c.org)'));
  });

  test('one undo brings back the signs, as they were typed', () => {
    const state = editorWith([paragraph('')], caretAt([0]));
    type(state, '**a**');
    // Takes back only the change of looks and not the last asterisk, which is why the whole of
    // **a** is there again. The blank typed next must not set the style a second time.
    state.undoManager.undo();
    expect(textAt(state, [0])).toEqual(rich('**a**'));
    type(state, ' b');
    expect(textAt(state, [0])).toEqual(rich('**a** b'));
  });

  test('a word that has the style loses it', () => {
    // The stored text is "*a", italic as a whole. The second asterisk completes the pair around a
    // word that is italic already, so the style goes off and a plain "a" remains.
    const state = editorWith([{ type: 'paragraph', data: { delta: rich(['*a', italic]) } }], caretAt([0], 2));
    type(state, '*');
    expect(textAt(state, [0])).toEqual(rich('a'));
  });
});

test.each<[string, readonly string[], NodeJson]>([
  [
    'a word and its last sign',
    ['*', 'b', '* ', 'c'],
    { type: 'paragraph', data: { delta: rich(['b', italic], ' c') } },
  ],
  ['the signs of a list', ['- ', 'b'], bullet('b')],
  ['the signs of a quote, made curly', ['” ', 'b'], block('quote', 'b')],
  ['an emoji', ['😀 ', 'b'], paragraph('😀 b')],
  ['a backslash before them', ['\\', '- ', 'b'], paragraph('- b')],
])('%s may come together with the blank', (_, pieces, after) => {
  const state = editorWith([paragraph('')], caretAt([0]));
  type(state, pieces);
  expect(state.document.root.toJson().children).toEqual([after]);
});

describe('signs at the start of a line', () => {
  test.each(['- ', '1. ', '## ', '> ', '" ', '[] ', '---', '***'])(
    'one undo brings back "%s", as it was typed, and the line goes on with it',
    (signs) => {
      const state = editorWith([paragraph('')], caretAt([0]));
      type(state, signs);
      // Makes sure the signs had turned into something; without that, the undo below would have
      // nothing to prove.
      expect(state.document.root.toJson().children).not.toEqual([paragraph(signs)]);
      state.undoManager.undo();
      // Holds blanks, brackets and a hyphen, so later signs and blanks get their chance to convert
      // the line again, and must not.
      type(state, 'Oui, (a) - b.');
      expect(state.document.root.toJson().children).toEqual([paragraph(`${signs}Oui, (a) - b.`)]);
    },
  );

  test('a dash in the next item, or in one that was emptied, is only a dash', () => {
    const state = editorWith([paragraph('')], caretAt([0]));
    // The "- " before b stays text, as Enter had already begun an item there. The two Enters in a
    // row end the list, so the "- " before c starts a new item.
    type(state, '- a\n- b\n\n- c');
    // Takes the c away and leaves an empty item, in which "- d" must then stay text.
    press('Backspace')(state);
    type(state, '- d');
    expect(state.document.root.toJson().children).toEqual([bullet('a'), bullet('- b'), bullet('- d')]);
  });
});

test('a number typed on the picture of a step is that of the next one, and stands there once', () => {
  const step = (text: string, ...children: NodeJson[]) => block('numbered_list', text, ...children);
  // The caret stands on the image beneath step a. "2. " typed there makes a step next to a, whose
  // text is only "b"; "3. " comes after Enter in a step that exists already, and stays text.
  const state = editorWith([step('a', { type: 'image' })], caretAt([0, 0], 1));
  type(state, '2. b\n3. c');
  const texts = state.document.root.children.map((node) => [node.type, node.delta?.toPlainText()]);
  expect(texts).toEqual(['a', 'b', '3. c'].map((text) => ['numbered_list', text]));
});

describe('in code', () => {
  // Defined here and handed to the editor, so what the tests see must come from what the type
  // declares, such as isMultiline.
  const source: BlockType = { type: 'source', hasText: true, takesChildren: false, isMultiline: true };
  const codeWith = (text: string, offset: number) =>
    editorWith([block('source', text)], caretAt([0], offset), [source]);

  test('every sign is only a sign, and Enter breaks the line', () => {
    const typed = '- a\n> b\n*c* `d` __e__ -- => [f](g.org) \\* \\- \n---';
    const state = codeWith('', 0);
    type(state, typed);
    // Sent once more as a single piece, at the start of what is now the last line but behind the
    // three hyphens.
    type(state, ['* ']);
    expect(state.document.root.toJson().children).toEqual([block('source', `${typed}* `)]);
  });

  // The second line begins at offset 2 with two blanks, its "b" is at 4, and the text ends at 7.
  const text = 'a\n  b\nc';
  // Tab adds two blanks at the start of the line, wherever the caret is, and the caret moves
  // along: 5 becomes 7. Shift+Tab takes two away, but the caret goes no further back than the
  // start of its line: 3 becomes 2. A line without blanks stays as it is.
  test.each<[string, number, string, number]>([
    ['Tab', 5, 'a\n    b\nc', 7],
    ['Tab', 1, '  a\n  b\nc', 3],
    ['Shift+Tab', 5, 'a\nb\nc', 3],
    ['Shift+Tab', 3, 'a\nb\nc', 2],
    ['Shift+Tab', 7, text, 7],
  ])('%s at %i moves the line', (key, offset, after, caret) => {
    const state = codeWith(text, offset);
    expect(press(key)(state)).toBe('handled');
    expect(state.document.root.toJson().children).toEqual([block('source', after)]);
    expect(state.selection).toEqual(caretAt([0], caret));
  });

  // The start moves by what its own line gains, the end by what all moved lines gain: with Tab, 0
  // to 4 becomes 2 to 8. A selection that ends at 6, right before "c", doesn't move that line.
  test.each<[string, number, number, string, number, number]>([
    ['Tab', 0, 4, '  a\n    b\nc', 2, 8],
    ['Tab', 2, 6, 'a\n    b\nc', 4, 8],
    ['Shift+Tab', 0, 7, 'a\nb\nc', 0, 5],
    ['Shift+Tab', 3, 7, 'a\nb\nc', 2, 5],
  ])('%s moves all selected lines from %i to %i', (key, start, end, after, startAfter, endAfter) => {
    const state = codeWith(text, 0);
    state.selection = selectionIn([0], start, end);
    expect(press(key)(state)).toBe('handled');
    expect(state.document.root.toJson().children).toEqual([block('source', after)]);
    expect(state.selection).toEqual(selectionIn([0], startAfter, endAfter));
  });

  test('a second Control+A selects the whole page', () => {
    const state = editorWith([block('source', text), paragraph('d')], caretAt([0], 2), [source]);
    press('Control+a')(state);
    press('Control+a')(state);
    expect(state.selection).toEqual({ start: { path: [0], offset: 0 }, end: { path: [1], offset: 1 } });
  });

  test('Control+A in empty code leaves the page alone, and a second one selects it', () => {
    const state = editorWith([paragraph('d'), block('source', '')], caretAt([1]), [source]);
    press('Control+a')(state);
    // All of an empty text is just the caret, so this press changes nothing to be seen. The next
    // one must still go further, and as press builds a new dispatcher each time, the dispatcher
    // can't be what remembers the first.
    expect(state.selection).toEqual(caretAt([1]));
    press('Control+a')(state);
    expect(state.selection).toEqual({ start: { path: [0], offset: 0 }, end: { path: [1], offset: 0 } });
  });

  test('Control+A selects the code, and Shift+Enter leaves it with what stands behind the caret', () => {
    const state = codeWith(text, 6);
    press('Control+a')(state);
    expect(state.selection).toEqual(selectionIn([0], 0, text.length));
    state.selection = caretAt([0], 6);
    press('Shift+Enter')(state);
    const parted = [block('source', 'a\n  b\n'), paragraph('c')];
    expect(state.document.root.toJson().children).toEqual(parted);
    expect(state.selection).toEqual(caretAt([1]));
    type(state, 'd');
    // Takes back only the "d": the parting of the block is a step of its own for undo.
    state.undoManager.undo();
    expect(state.document.root.toJson().children).toEqual(parted);
  });
});
