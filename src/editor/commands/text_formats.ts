import { type Attributes, attributeOf } from '~/editor/core/attributes.ts';
import type { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { pathEquals } from '~/editor/core/path.ts';
import { isCollapsed, type Selection } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { isInsert } from '~/editor/core/text_operation.ts';
import { isMultiline, seenInSelection } from '../services/blocks/block_rules.ts';

/** What the text attributes are called that are merely on or off. */
export type TextStyle = 'bold' | 'italic' | 'underline' | 'strikethrough' | 'code';

/** The part of a text block that is selected. */
type SelectedText = {
  readonly node: Node;
  readonly start: number;
  readonly end: number;
  readonly text: Delta;
};

/** Whether the selected words can look like anything of their own. Code shows mere letters. */
export function canHaveLooks(state: EditorState): boolean {
  const { selection } = state;
  if (!selection || !pathEquals(selection.start.path, selection.end.path)) return selection !== null;
  const node = state.getNodeAtPath(selection.start.path);
  return node !== null && !isMultiline(state, node);
}

/** The selected texts in reading order, without code. Blocks of which no letter is selected are left out. */
export function selectedTexts(state: EditorState, selection = state.selection): SelectedText[] {
  if (!selection) return [];
  const { start, end } = normalized(state, selection);
  const [first, last] = [start, end].map(({ path }) => state.getNodeAtPath(path));
  return seenInSelection(state, { start, end }).flatMap((node) => {
    const { delta } = node;
    if (!delta || isMultiline(state, node)) return [];
    const from = node === first ? start.offset : 0;
    const to = node === last ? end.offset : delta.length;
    return from < to ? [{ node, start: from, end: to, text: delta.slice(from, to) }] : [];
  });
}

/** Whether all of the selected text has the style. At a caret the letter before it counts, unless the user has just switched the style. */
export function isStyleOn(state: EditorState, style: TextStyle): boolean {
  const { selection } = state;
  if (!selection) return false;
  if (!isCollapsed(selection))
    return allSatisfyInSelection(state, selection, (text) => hasStyle(text, style));
  const { path, offset } = selection.start;
  const before = state.getNodeAtPath(path)?.delta?.slice(Math.max(0, offset - 1), offset);
  return state.toggledStyles.state[style] ?? (!!before && before.length > 0 && hasStyle(before, style));
}

export function allSatisfyInSelection(
  state: EditorState,
  selection: Selection | null,
  test: (text: Delta) => boolean,
): boolean {
  if (!selection || isCollapsed(selection)) return false;
  const texts = selectedTexts(state, selection);
  return texts.length > 0 && texts.every(({ text }) => test(text));
}

export const hasStyle = (text: Delta, style: TextStyle): boolean =>
  text.everyInsertAttributes((attributes) => attributeOf(attributes, style) === true);

type FormatOptions = {
  readonly selection?: Selection | null;
  /** Goes to the editor state together with the selection. */
  readonly selectionExtraInfo?: Attributes | null;
};

/**
 * Switches a style of the selected text on, or off where all of it has it. At a caret it is switched for
 * the text that is typed next.
 */
export function toggleAttribute(state: EditorState, style: TextStyle, options: FormatOptions = {}): void {
  const { selection } = state;
  if (!selection || !canHaveLooks(state)) return;
  const attributes = { [style]: !isStyleOn(state, style) };
  if (isCollapsed(selection)) state.toggledStyles.state = { ...state.toggledStyles.state, ...attributes };
  else formatDelta(state, attributes, options);
}

/** Changes the looks of the selected text; a null takes an attribute away. */
export function formatDelta(
  state: EditorState,
  attributes: Attributes,
  { selection = state.selection, selectionExtraInfo = null }: FormatOptions = {},
): void {
  if (!selection || isCollapsed(selection)) return;
  const texts = selectedTexts(state, selection);
  if (texts.length === 0) return;
  const transaction = createTransaction(state);
  for (const { node, start, end } of texts) transaction.formatText(node, start, end - start, attributes);
  transaction.afterSelection = transaction.beforeSelection;
  transaction.selectionExtraInfo = selectionExtraInfo;
  state.apply(transaction);
}

/** The first value that an attribute has in the selected text of one block; null when there is none. */
export function getDeltaAttributeValueInSelection(
  state: EditorState,
  key: string,
  selection = state.selection,
): unknown {
  if (!selection || !pathEquals(selection.start.path, selection.end.path)) return null;
  const [selected] = selectedTexts(state, selection);
  for (const part of selected?.text ?? []) {
    const value = isInsert(part) ? attributeOf(part.attributes, key) : null;
    if (value !== null) return value;
  }
  return null;
}
