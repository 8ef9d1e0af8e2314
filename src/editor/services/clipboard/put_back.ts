import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { HistoryItem } from '~/editor/core/history_item.ts';
import { collapsedAt, isCollapsed, type Selection, selectionEquals } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { type ClipboardContent, isLastText, withoutBlanks } from '~/platform/clipboard.ts';
import { deleteSelection } from '../input/delete_selection.ts';
import { selectionToCopy } from '../input/meant_selection.ts';

/** What was cut out of a document, as long as nothing else has changed there. */
interface Cut {
  readonly mark: string | undefined;
  readonly text: string;
  readonly step: HistoryItem;
  /** Where the caret stands since. */
  readonly gap: Selection | null;
}

const lastCuts = new WeakMap<EditorState, Cut>();

/**
 * Deletes the selection, which is on the clipboard by now. What is folded away beneath a selected title stays: somebody
 * who cuts the title to write another one would lose it unseen.
 */
export function cutOut(state: EditorState, { mark, text }: ClipboardContent): void {
  const { selection } = state;
  if (!selection) return;
  const step = new HistoryItem(normalized(state, selection), null);
  const stop = state.transactionStream.subscribe(({ time, applied }) => {
    if (time === 'after') step.add(applied);
  });
  deleteSelection(state, isCollapsed(selection) ? selectionToCopy(state) : selection);
  stop();
  lastCuts.set(state, { mark, text, step, gap: state.selection });
  const stopWaiting = state.transactionStream.subscribe(({ applied }) => {
    if (applied.length === 0) return;
    lastCuts.delete(state);
    stopWaiting();
  });
}

/**
 * Undoes a cut when its content is pasted right where it was cut out, so that nothing of the page differs. False for
 * any other paste, also when the text was changed in another program meanwhile.
 */
export function putBack(state: EditorState, { html, text }: ClipboardContent): boolean {
  const cut = lastCuts.get(state);
  if (!cut?.mark || !html?.includes(cut.mark) || !selectionEquals(state.selection, cut.gap)) return false;
  if (withoutBlanks(text) !== withoutBlanks(cut.text) && !isLastText(text)) return false;
  const transaction = createTransaction(state);
  for (const operation of cut.step.inverse) transaction.add(operation, false);
  transaction.afterSelection = collapsedAt(cut.step.beforeSelection!.end);
  state.apply(transaction);
  return true;
}
