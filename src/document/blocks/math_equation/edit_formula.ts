/*
 * Asks for a formula in a dialog and writes it into its block. askForFormula only asks, while
 * editFormula also stores the answer.
 */
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { showTextDialog } from '~/ui_kit/dialog/text_dialog.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { makeRoom } from '../../toolbar/open_text_sheet.tsx';
import { formulaOf } from './math_equation.ts';

/** Lets people write a formula of this block. Undefined when they leave it as it is. */
export async function askForFormula(
  state: EditorState,
  block: Node,
  before: string,
): Promise<string | undefined> {
  // Has to come before the dialog opens; what it returns undoes it once the dialog has closed.
  const comeBack = makeRoom(state, { block });
  const formula = await showTextDialog({
    title: t('document.plugins.mathEquation.editMathEquation'),
    text: before,
    hint: 'E = MC^2',
  });
  comeBack();
  return formula;
}

export async function editFormula(state: EditorState, node: Node): Promise<void> {
  const before = formulaOf(node);
  const formula = await askForFormula(state, node, before);
  // The document can change while the dialog is open, so the answer is dropped unless this same
  // node still stands at its path.
  if (formula === undefined || formula === before || state.getNodeAtPath(node.path) !== node) return;
  const transaction = createTransaction(state);
  transaction.updateNode(node, { formula });
  state.apply(transaction, { updateSelection: false });
}
