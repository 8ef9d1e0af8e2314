/*
 * Checks in a browser how the editor widget starts, shows a text that is only read, gives up the
 * selection, marks whole blocks and withdraws its services. Each test puts its editor into the
 * shared `editor`, which the hook after the test closes. Where input is needed it comes as touches
 * and keys, and what shows a little later is polled for.
 */
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { caretAt, position, selectionIn } from '~/editor/core/selection.ts';
import { EditorServiceKeys } from '../editor_service_keys.ts';
import { finger, nextFrame, showEditor } from '../testing/show_editor.tsx';
import { block } from '../testing/stored_blocks.ts';

let editor: ReturnType<typeof showEditor>;
afterEach(() => editor.close());

const blocks = [block('paragraph', 'first'), block('paragraph', 'second')];
const field = () => document.querySelector('textarea');
const marks = () => [...document.querySelectorAll('[data-mark]')];

test.each([
  ['begins before the first letter', null, caretAt([0])],
  ['or where it is told to', selectionIn([1], 1, 3), selectionIn([1], 1, 3)],
])('with autoFocus one writes at once: it %s', async (_, focusedSelection, selected) => {
  editor = showEditor(blocks, { autoFocus: true, focusedSelection });
  // The widget waits for an animation frame before it selects, so the selection is polled. The
  // focus is looked at once that has happened.
  await expect.poll(() => editor.state.selection).toEqual(selected);
  expect(document.activeElement).toBe(field());
});

test('a text that is only read has no caret and no text field, and can be copied as any other', async () => {
  editor = showEditor(blocks, { editable: false });
  // The geometry is there for a text that is only read too, as it is registered whether or not
  // `editable` is set.
  const { left, top } = editor.geometry.caretRect(position([1], 2))!;
  await finger.tap({ x: left, y: top + 10 });
  // Leaves time for a caret or a mark to appear, since the next line checks that there is none.
  await nextFrame();
  // The marks are spread into the list, so a single one would make it three long and fail the
  // comparison with two nulls.
  expect([field(), editor.state.selection, ...marks()]).toEqual([null, null]);
  expect(getComputedStyle(document.querySelector('article')!).userSelect).not.toBe('none');
});

test('a tap above or below the text leaves it, before what stands there answers', async () => {
  const answers: unknown[] = [];
  // Notes the selection at the moment of the click. `[null]` therefore shows that the selection
  // was cleared before the button's own handler ran, and that the button answered once.
  const answer = () => answers.push(editor.state.selection);
  const header = (
    <button type="button" style={{ height: 60 }} onClick={answer}>
      Cover
    </button>
  );
  editor = showEditor(blocks, { header });
  await editor.state.updateSelectionWithReason(caretAt([1], 2), { reason: 'uiEvent' });
  const { left, top } = document.querySelector('button')!.getBoundingClientRect();
  await finger.tap({ x: left + 20, y: top + 20 });
  await expect.poll(() => answers).toEqual([null]);
  expect(editor.state.selection).toBeNull();
});

test('a block that is selected as a whole is marked with all it contains', async () => {
  editor = showEditor([
    block('paragraph', 'before'),
    block('bulleted_list', 'outer', block('paragraph', 'inner')),
  ]);
  editor.state.selectionType = 'block';
  editor.state.selection = selectionIn([1], 0, 0);
  await expect.poll(marks).toHaveLength(1);
  const mark = marks()[0]!.getBoundingClientRect();
  const inner = editor.geometry.caretRect(position([1, 0]))!;
  // The inner block lies below the text of the outer one, so a mark that ends below the inner
  // caret takes it in. The next line checks that the block before stays outside.
  expect(mark.bottom).toBeGreaterThan(inner.bottom);
  expect(mark.top).toBeGreaterThan(editor.geometry.caretRect(position([0]))!.bottom);
});

test('a document that lies open over itself can be written in there, and then below again', async () => {
  editor = showEditor(blocks);
  const { state, place } = editor;
  // Keeps focus and input away from the lower editor, so that the keys can only reach the one
  // above.
  place.inert = true;
  // The given `editorState` replaces the state that `showEditor` makes for itself, so both widgets
  // put their services on the same document. Closing the upper one disposes of its own unused
  // state, not of this one.
  const above = showEditor([], { editorState: state });
  await state.updateSelectionWithReason(caretAt([0], 5), { reason: 'uiEvent' });
  await userEvent.keyboard('!');
  above.close();
  place.inert = false;
  state.services.get(EditorServiceKeys.keyboardService)?.focus();
  await userEvent.keyboard('?');
  expect(state.getNodeAtPath([0])?.delta?.toPlainText()).toBe('first!?');
  expect(state.services.get(EditorServiceKeys.geometry)?.caretRect(position([0]))).not.toBeNull();
});

test('what has gone from the screen no longer serves the document', () => {
  editor = showEditor(blocks);
  const { services } = editor.state;
  expect(services.get(EditorServiceKeys.scrollService)).not.toBeNull();
  editor.close();
  // Goes through all the keys, so a service that gets a key later is checked here as well.
  for (const key of Object.values(EditorServiceKeys)) expect(services.get(key as never)).toBeNull();
});
