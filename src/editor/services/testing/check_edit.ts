import { expect } from 'vitest';
import { blockTypes } from '~/document/blocks/block_types.ts';
import { textObjects } from '~/document/mentions/text_objects.ts';
import type { BlockType } from '~/editor/core/block_type.ts';
import { documentFromJson } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import type { Selection } from '~/editor/core/selection.ts';
import { checkTransaction } from '~/editor/core/testing/check_transaction.ts';
import { transactionFromJson } from '~/editor/core/transaction.ts';

/** An editor that no screen shows, with the app's kinds of block and `others`. */
export function editorWith(
  blocks: readonly NodeJson[],
  selection: Selection | null = null,
  others: readonly BlockType[] = [],
): EditorState {
  const state = new EditorState(documentFromJson({ document: { type: 'page', children: blocks } }), {
    blockTypes: [...blockTypes, ...others],
    textObjects,
  });
  state.selection = selection;
  return state;
}

/**
 * Checks what a command does, in every way in which a transaction is used. A command that changes nothing
 * has no `after`; one that undo takes back in several steps says in how many. Answers with what the command answered.
 */
export function checkEdit<Answer>({
  before,
  selection,
  edit,
  after,
  selectionAfter,
  steps = 1,
}: {
  before: readonly NodeJson[];
  selection: Selection | null;
  edit: (state: EditorState) => Answer;
  after?: readonly NodeJson[];
  selectionAfter?: Selection | null;
  steps?: number;
}): Answer {
  const state = editorWith(before, selection);
  const made: string[] = [];
  state.transactionStream.subscribe(({ time, transaction }) => {
    if (time === 'before') made.push(JSON.stringify(transaction.toJson()));
  });
  const answer = edit(state);
  if (!after) {
    expect(made, 'nothing changed').toEqual([]);
    expect(state.selection).toEqual(selectionAfter ?? selection);
    return answer;
  }
  expect(made, 'transactions').toHaveLength(steps);
  checkTransaction({
    before,
    selection,
    after,
    selectionAfter,
    change: (transaction) => {
      for (const json of made) {
        const read = transactionFromJson(transaction.document, JSON.parse(json));
        for (const operation of read.operations) transaction.add(operation, false);
        transaction.afterSelection = read.afterSelection;
      }
    },
  });
  return answer;
}
