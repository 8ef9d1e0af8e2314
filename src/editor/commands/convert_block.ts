import type { Attributes } from '~/editor/core/attributes.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Position } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { turnBlocks } from './turn_block.ts';

type ConvertOptions = {
  /** Whether the block is already what it should become; by default when it has the type. */
  readonly isSelected?: boolean;
  readonly attributes?: Attributes;
  /** Goes to the editor state together with the selection. */
  readonly selectionExtraInfo?: Attributes;
};

/**
 * Turns the selected blocks into another type, or back into paragraphs when the first one has it already.
 * They keep their text and their children, and nothing else.
 */
export function convertBlockTo(state: EditorState, type: string, options: ConvertOptions = {}): void {
  const { selection } = state;
  if (!selection) return;
  const { start, end } = normalized(state, selection);
  // A picture among them stays what it is.
  const nodes = state.getNodesInSelection({ start, end }).filter(({ delta }) => delta);
  const [first] = nodes;
  if (!first) return;
  const content =
    (options.isSelected ?? first.type === type)
      ? { type: 'paragraph', attributes: {} }
      : { type, attributes: options.attributes ?? {} };

  // What is a paragraph already has nothing to become, nor anything to take back.
  const turned = content.type === 'paragraph' ? nodes.filter(({ type }) => type !== 'paragraph') : nodes;
  if (turned.length === 0) return;

  // Code shows letters alone.
  const textFor = (type: string, delta: Delta) => {
    const words = state.blockTypes.inWords(delta);
    const isCode = words !== delta && state.blockTypes.named(type)?.isMultiline;
    return (isCode ? new Delta().insert(words.toPlainText()) : delta).toJson();
  };
  const transaction = createTransaction(state);
  const pathOf = turnBlocks(state, transaction, turned, ({ delta }) => ({
    type: content.type,
    attributes: { delta: textFor(content.type, delta!), ...content.attributes },
  }));
  const moved = (place: Position): Position => {
    const node = state.getNodeAtPath(place.path);
    return node ? { ...place, path: pathOf(node) } : place;
  };
  transaction.afterSelection = { start: moved(selection.start), end: moved(selection.end) };
  transaction.selectionExtraInfo = options.selectionExtraInfo ?? null;
  state.apply(transaction);
}
