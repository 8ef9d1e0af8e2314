/*
 * Runs the block actions on small documents and compares the blocks and the selection afterwards.
 * A second test holds on to a node that has already been deleted, and checks that further actions
 * on it change nothing.
 */
import { expect, test } from 'vitest';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, type Selection } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { checkEdit, editorWith } from '~/editor/services/testing/check_edit.ts';
import { block, bullet, divider } from '~/editor/services/testing/stored_blocks.ts';
import { type MobileBlockAction, runBlockAction } from './run_block_action.ts';

const remark = block('callout', 'a');

// Columns: the action, the blocks before, the index of the block acted on, the blocks after, and
// the selection after. Only the inserting actions place a caret: below index 1 the new paragraph
// stands at [2].
test.each<[MobileBlockAction, NodeJson[], number, NodeJson[], Selection | null]>([
  ['insertAbove', [remark, divider], 0, [paragraph(''), remark, divider], caretAt([0])],
  ['insertBelow', [remark, divider], 1, [remark, divider, paragraph('')], caretAt([2])],
  ['duplicate', [bullet('a', bullet('b'))], 0, [bullet('a', bullet('b')), bullet('a', bullet('b'))], null],
  ['delete', [remark, divider], 0, [divider], null],
])('%s', (action, before, index, after, selectionAfter) => {
  checkEdit({
    before,
    selection: null,
    edit: (state) => runBlockAction(state, state.document.root.childAt(index)!, action),
    after,
    selectionAfter,
  });
});

test('nothing is done with a block that has gone while its sheet was open', () => {
  const state = editorWith([remark, divider]);
  const gone = state.document.root.childAt(0)!;
  // The first delete takes the callout out. The three calls after it get the same node object, so
  // the divider must stay the only block.
  runBlockAction(state, gone, 'delete');
  for (const action of ['delete', 'duplicate', 'insertAbove'] as const) runBlockAction(state, gone, action);
  expect(state.document.root.children).toHaveLength(1);
});
