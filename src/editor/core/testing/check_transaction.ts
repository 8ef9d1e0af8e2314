/*
 * Runs one edit through apply, undo and redo on a single editor state, comparing the document and
 * its stored copy with the expected blocks after each step. The same edit, written to JSON before
 * it was applied, is then read into a second state, which must reach the same document and
 * selection. A mismatch fails the test at that step.
 */
import { expect } from 'vitest';
import { StoredDocument } from '~/document/session/testing/stored_document.ts';
import { documentFromJson } from '../document.ts';
import { createTransaction, EditorState } from '../editor_state.ts';
import type { NodeJson } from '../node.ts';
import type { Selection } from '../selection.ts';
import { type Transaction, transactionFromJson } from '../transaction.ts';

type Change = (transaction: Transaction, state: EditorState) => void;

type Check = {
  /** The blocks under the page, before and after. */
  readonly before: readonly NodeJson[];
  readonly change: Change;
  readonly after: readonly NodeJson[];
  readonly selection?: Selection | null;
  /**
   * Left out, the selection after the change goes unchecked; null demands that there is none.
   */
  readonly selectionAfter?: Selection | null;
};

const open = (blocks: readonly NodeJson[]) =>
  documentFromJson({ document: { type: 'page', ...(blocks.length > 0 && { children: blocks }) } });

/**
 * Checks a change in every way that it is used: applied, taken back, done again, and written as JSON
 * and read elsewhere; and what a core has stored of it opens to the same document.
 */
export function checkTransaction({
  before,
  change,
  after,
  selection = null,
  selectionAfter,
}: Check): EditorState {
  // Both sides are read and written once, so that they compare in the form that `toJson` gives.
  const start = open(before).toJson();
  const result = open(after).toJson();

  const state = new EditorState(open(before));
  state.selection = selection;
  const stored = new StoredDocument(state);
  const compare = (step: string, expected: unknown) => {
    expect(state.document.toJson(), step).toEqual(expected);
    expect(stored.reopen().toJson(), `${step}, saved and opened again`).toEqual(expected);
  };
  const transaction = createTransaction(state);
  change(transaction, state);
  // Written before `apply`, so the JSON holds the transaction as `change` built it.
  const written = JSON.stringify(transaction.toJson());
  expect(state.document.toJson(), 'building a transaction changes nothing').toEqual(start);

  state.apply(transaction);
  compare('applied', result);
  if (selectionAfter !== undefined) expect(state.selection).toEqual(selectionAfter);
  const selected = state.selection;

  state.undoManager.undo();
  compare('taken back', start);
  // The old selection is expected back only if the undo left something to redo.
  if (selection && state.undoManager.redoStack.length > 0) expect(state.selection).toEqual(selection);
  state.undoManager.redo();
  compare('done again', result);
  if (selected) expect(state.selection).toEqual(selected);

  const elsewhere = new EditorState(open(before));
  elsewhere.apply(transactionFromJson(elsewhere.document, JSON.parse(written)));
  expect(elsewhere.document.toJson(), 'read from JSON').toEqual(result);
  // This state was never given `selection`, yet must end with the same one.
  expect(elsewhere.selection).toEqual(selected);
  elsewhere.dispose();
  // Still open, with the change done again, for further checks by the caller.
  return state;
}

/** A paragraph as it is stored. */
export const paragraph = (text: string, ...children: NodeJson[]): NodeJson => ({
  type: 'paragraph',
  ...(children.length > 0 && { children }),
  data: { delta: text ? [{ insert: text }] : [] },
});
