/*
 * Runs the room below the text in a real browser, with real layout and clicks. One test compares
 * the scroll extent with and without the toolbar, the other clicks the room between an undo and
 * its redo. Both go through the editor state and look at scroll position, selection and document.
 */
import { expect, test } from 'vitest';
import { documentFromJson } from '~/editor/core/document.ts';
import { createTransaction, EditorState } from '~/editor/core/editor_state.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { EditorWidget } from '~/editor/services/view/editor_widget.tsx';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { blockComponentBuilderMap } from '../blocks/block_component_builder_map.ts';
import { MobileToolbar } from '../toolbar/mobile_toolbar.tsx';
import { BelowTheText } from './below_the_text.tsx';

test('the end of a page stays where it is when the toolbar comes and goes: a click would be lost', async () => {
  // Sixty lines overflow the window, so there is something to scroll.
  const children = Array.from({ length: 60 }, (_, index) => paragraph(`line ${index}`));
  const state = new EditorState(documentFromJson({ document: { type: 'page', children } }));
  const hide = showInTest(
    <div style={{ position: 'fixed', inset: 0, display: 'flex', flexDirection: 'column' }}>
      <div style={{ flex: 1, minBlockSize: 0 }}>
        <EditorWidget
          editorState={state}
          name="Plan"
          blockComponentBuilders={blockComponentBuilderMap}
          footer={<BelowTheText editorState={state} className={undefined} />}
        />
      </div>
      <MobileToolbar editorState={state} />
    </div>,
  );
  const toolbar = () => document.querySelector('[role=toolbar]');
  state.selection = caretAt([58]);
  await expect.poll(toolbar).not.toBeNull();
  await expect.poll(() => state.services.get(EditorServiceKeys.scrollService)).not.toBeNull();
  const scroll = state.services.get(EditorServiceKeys.scrollService)!;
  scroll.jumpTo(scroll.maxScrollExtent);
  const { dy } = scroll;
  // With an extent of 0 the last comparison would hold without proving anything.
  expect(dy).toBeGreaterThan(0);
  state.selection = null;
  await expect.poll(toolbar).toBeNull();
  // The text's box grows by the toolbar's height as the toolbar goes, and the footer's padding
  // grows by as much, so both numbers stay.
  expect([scroll.dy, scroll.maxScrollExtent]).toEqual([dy, dy]);
  hide();
});

test('a click below the text leaves what can be done again', async () => {
  const state = new EditorState(documentFromJson({ document: { type: 'page', children: [paragraph('a')] } }));
  const transaction = createTransaction(state);
  transaction.insertText(state.getNodeAtPath([0])!, 1, 'bc');
  state.apply(transaction);
  state.undoManager.undo();
  const hide = showInTest(<BelowTheText editorState={state} className="room" />);
  const room = () => document.querySelector<HTMLElement>('.room');
  await expect.poll(room).not.toBeNull();
  room()!.click();
  // The document had one block, so the click has added an empty line at index 1 for the caret.
  expect(state.selection).toEqual(caretAt([1]));
  state.undoManager.redo();
  // The redo still works after that click, and the added line is gone again.
  expect(state.document.root.toJson().children).toEqual([paragraph('abc')]);
  hide();
});
