import type { EditorState } from '~/editor/core/editor_state.ts';

/** The blocks whose text can be told which way to run. An app may add its own. */
export const blocksWithTextDirection = new Set([
  'paragraph',
  'numbered_list',
  'bulleted_list',
  'quote',
  'todo_list',
  'heading',
]);

/** Whether all that is selected can be told which way to run. */
export function isTextDirectionItemActive(state: EditorState): boolean {
  if (!state.selection) return false;
  const nodes = state.getNodesInSelection(state.selection);
  return nodes.every((node) => node.delta !== null && blocksWithTextDirection.has(node.type));
}

/** A toolbar's three directions. */
export const textDirectionItems = (['auto', 'ltr', 'rtl'] as const).map((direction) => ({
  id: `editor.text_direction_${direction}`,
  direction,
  isActive: isTextDirectionItemActive,
}));
