/*
 * Checks, on an editor with a single paragraph, that changing a date keeps the selection as it is,
 * while undo and redo restore the day and put the caret behind it.
 */
import { expect, test } from 'vitest';
import { caretAt, selectionIn } from '~/editor/core/selection.ts';
import { redoCommand, undoCommand } from '~/editor/core/undo_commands.ts';
import { editorWith } from '~/editor/services/testing/check_edit.ts';
import { dateOf, mentionAttributes } from '../mention.ts';
import { changeDateMention, dateMentionAt } from './change_date_mention.ts';

test('an undo brings the former day back and leaves the caret behind it, as does a redo', () => {
  const former = new Date('2087-03-12T12:00');
  // The mention is a single character, so it fills offsets 0 to 1: the selection covers exactly
  // that, and the caret behind it stands at 1.
  const delta = [{ insert: '$', attributes: mentionAttributes(dateOf(former)) }];
  // As it is while the sheet is open.
  const state = editorWith([{ type: 'paragraph', data: { delta } }], selectionIn([0], 0, 1));
  const line = state.document.root.childAt(0)!;
  const day = () => dateMentionAt(line, 0)?.date.getDate();
  changeDateMention(state, line, 0, () => ({ date: new Date('2087-03-15T12:00') }));
  expect([day(), state.selection]).toEqual([15, selectionIn([0], 0, 1)]);
  undoCommand.handler(state);
  expect([day(), state.selection]).toEqual([12, caretAt([0], 1)]);
  redoCommand.handler(state);
  expect([day(), state.selection]).toEqual([15, caretAt([0], 1)]);
});
