import type { Attributes } from '~/editor/core/attributes.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { pathNext } from '~/editor/core/path.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { objectLetter } from '~/editor/core/text_object.ts';
import { isMultiline } from '~/editor/services/blocks/block_rules.ts';

/**
 * Puts a mention or another such thing at the caret, or behind what is selected, in place of the `replaced` letters
 * before it. Code takes only its words.
 */
export function insertInLine(state: EditorState, attributes: Attributes, replaced = 0): void {
  const { selection } = state;
  if (!selection) return;
  const { end } = normalized(state, selection);
  const node = state.getNodeAtPath(end.path);
  if (!node) return;
  const object = new Delta().insert(objectLetter, attributes);
  const transaction = createTransaction(state);
  if (!node.delta) {
    // A picture has no text: it stands in a line below.
    transaction.insertNode(pathNext(end.path), paragraphNode({ delta: object }));
    transaction.afterSelection = caretAt(pathNext(end.path), object.length);
  } else {
    const start = end.offset - replaced;
    const inserted = isMultiline(state, node)
      ? new Delta().insert(state.blockTypes.inWords(object).toPlainText())
      : object;
    transaction.changeText(node, new Delta().retain(start).delete(replaced).addAll(inserted));
    transaction.afterSelection = caretAt(end.path, start + inserted.length);
  }
  // An undo takes it back alone, without the words typed right before and behind it.
  state.undoManager.seal();
  state.apply(transaction);
  state.undoManager.seal();
}
