import { Document } from './document.ts';
import { createTransaction, EditorState } from './editor_state.ts';
import type { Operation } from './operation.ts';

/**
 * Makes several edits in a row one transaction. They are tried on a copy first: when one of them throws, nothing
 * has happened to the document.
 */
export function applyAsOne(state: EditorState, edits: (trial: EditorState) => void): void {
  const trial = trialOf(state);
  const whole = createTransaction(state);
  trial.transactionStream.subscribe(({ time, transaction }) => {
    if (time === 'after') return;
    for (const operation of transaction.operations) whole.add(ownCopy(operation), false);
  });
  edits(trial);
  whole.afterSelection = trial.selection;
  state.apply(whole);
}

/** A copy of the document to try edits on. Nobody hears of them. */
export function trialOf(state: EditorState): EditorState {
  const trial = new EditorState(new Document(state.document.root.copyWith()), {
    blockTypes: state.blockTypes.all,
    textObjects: state.blockTypes.textObjects,
  });
  trial.selection = state.selection;
  return trial;
}

/** Later edits change the very nodes that an earlier one has put there. */
const ownCopy = (operation: Operation): Operation =>
  operation.op === 'insert'
    ? { ...operation, nodes: operation.nodes.map((node) => node.copyWith()) }
    : operation;
