import { type Attributes, attributeOf } from '~/editor/core/attributes.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import type { Position } from '~/editor/core/selection.ts';
import { selectedLines } from './selected_lines.ts';
import { turnBlocks } from './turn_block.ts';

type ConvertOptions = {
  readonly attributes?: Attributes;
  /** Goes to the editor state together with the selection. */
  readonly selectionExtraInfo?: Attributes;
};

/** The selected blocks that hold a text. A picture among them stays what it is. */
const selectedTexts = (state: EditorState): readonly Node[] =>
  selectedLines(state).filter(({ delta }) => delta);

/** Whether a block is of the type; a heading must also have the level that is given. */
const isOf =
  ({ blockTypes }: EditorState, type: string, attributes: Attributes = {}) =>
  (node: Node): boolean => {
    const key = blockTypes.named(type)?.variedBy;
    return node.type === type && (!key || attributeOf(node.attributes, key) === attributeOf(attributes, key));
  };

/** Whether all selected texts are of the type, and the next `convertBlockTo` makes paragraphs of them. */
export function isConvertedTo(state: EditorState, type: string, attributes?: Attributes): boolean {
  const texts = selectedTexts(state);
  return texts.length > 0 && texts.every(isOf(state, type, attributes));
}

/**
 * Turns the selected blocks into another type, or back into paragraphs when all of them have it already. They keep
 * their text and their children, and nothing else. Where only some have the type, those stay as they are.
 */
export function convertBlockTo(state: EditorState, type: string, options: ConvertOptions = {}): void {
  const { selection } = state;
  if (!selection) return;
  const content = isConvertedTo(state, type, options.attributes)
    ? { type: 'paragraph', attributes: {} }
    : { type, attributes: options.attributes ?? {} };
  const isDone = isOf(state, content.type, content.attributes);
  const turned = selectedTexts(state).filter((node) => !isDone(node));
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
