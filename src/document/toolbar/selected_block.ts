import { attributeOf } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { normalized } from '~/editor/core/selection.ts';

/** Whether the first selected block is of the type; a heading must also have the level that is given. */
export function isSelectionInBlockType(state: EditorState, type: string, level?: number): boolean {
  const { selection } = state;
  const node = selection && state.getNodeAtPath(normalized(selection).start.path);
  if (node?.type !== type) return false;
  return level === undefined || type !== 'heading' || attributeOf(node.attributes, 'level') === level;
}
