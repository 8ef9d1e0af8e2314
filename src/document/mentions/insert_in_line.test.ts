/*
 * Checks that a mention put between typed words is an undo step of its own, though the three edits
 * follow each other without a pause.
 */
import { expect, test } from 'vitest';
import { createTransaction } from '~/editor/core/editor_state.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { undoCommand } from '~/editor/core/undo_commands.ts';
import { editorWith } from '~/editor/services/testing/check_edit.ts';
import { block } from '~/editor/services/testing/stored_blocks.ts';
import { insertInLine } from './insert_in_line.ts';
import { mentionAttributes } from './mention.ts';

test('an undo takes back the word behind a mention alone, and then the mention alone', () => {
  const state = editorWith([block('paragraph', '')], caretAt([0]));
  const words = () => state.document.root.childAt(0)!.delta!.toPlainText();
  const type = (text: string) => {
    const typing = createTransaction(state);
    typing.insertText(state.getNodeAtPath([0])!, state.selection!.end.offset, text);
    state.apply(typing);
  };
  type('see');
  insertInLine(state, mentionAttributes({ type: 'page', pageId: 'plan' }));
  type('today');
  // The line holds `see$today` here, with `$` as the mention's letter. The first undo drops
  // `today`, the second drops the mention, and `see` stays.
  const undone = [1, 2].map(() => {
    undoCommand.handler(state);
    return words();
  });
  expect(undone).toEqual(['see$', 'see']);
});
