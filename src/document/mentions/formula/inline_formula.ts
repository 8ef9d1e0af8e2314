/*
 * Turns selected words into a formula within a line, and lets people edit one that is there. A
 * formula takes up a single object letter in the text, with its source in the formula attribute,
 * so one offset is enough to find it. Both ways end in one transaction applied to the editor
 * state.
 */
import { textUnder } from '~/editor/core/attributes.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { pathEquals } from '~/editor/core/path.ts';
import { caretAt, isCollapsed } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { objectLetter } from '~/editor/core/text_object.ts';
import { attributesOf } from '~/editor/core/text_operation.ts';
import { isMultiline } from '~/editor/services/blocks/block_rules.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { isInDocument } from '../../block_actions/run_block_action.ts';
import { askForFormula } from '../../blocks/math_equation/edit_formula.ts';

/** Whether words of one line are selected. In code a formula would be no code. */
export function canBeFormula(state: EditorState): boolean {
  const { selection } = state;
  if (!selection || isCollapsed(selection) || !pathEquals(selection.start.path, selection.end.path))
    return false;
  const node = state.getNodeAtPath(selection.start.path);
  return !!node?.delta && !isMultiline(state, node);
}

/** Makes a formula of the selected words. */
export function makeFormula(state: EditorState): void {
  if (!canBeFormula(state)) return;
  // A selection may have been drawn backwards. In order, start comes first and the length below is
  // positive.
  const { start, end } = normalized(state, state.selection!);
  const node = state.getNodeAtPath(start.path)!;
  const length = end.offset - start.offset;
  const formula = state.blockTypes.inWords(node.delta!.slice(start.offset, end.offset)).toPlainText();
  const transaction = createTransaction(state);
  // With offsets 3 to 8 selected, this keeps 3 letters, deletes 5 and inserts one. The caret then
  // goes to 4, just behind the formula.
  transaction.changeText(
    node,
    new Delta().retain(start.offset).delete(length).insert(objectLetter, { formula }),
  );
  transaction.afterSelection = caretAt(start.path, start.offset + 1);
  state.apply(transaction);
}

/** Lets people write the formula at this place of a text. One that is emptied goes. */
export async function editInlineFormula(state: EditorState, node: Node, offset: number): Promise<void> {
  // Reads the text anew on each call, so a second call shows what has happened to this place
  // meanwhile.
  const stored = () =>
    textUnder(attributesOf(node.delta!.slice(offset, offset + 1).operations[0]!), 'formula');
  const before = stored();
  const formula = await askForFormula(state, node, before);
  // The text may change while the dialog is open. Nothing is written unless the block is still
  // there and this offset still holds the formula that was asked about.
  if (formula === undefined || formula === before || !isInDocument(state, node) || stored() !== before)
    return;
  const transaction = createTransaction(state);
  // Mere spaces count as emptied, and then the one letter that held the formula is deleted.
  if (formula.trim()) transaction.formatText(node, offset, 1, { formula });
  else transaction.deleteText(node, offset, 1);
  state.apply(transaction);
  state.services.get(EditorServiceKeys.scrollService)?.keepInSight(node);
}
