import type { EditorState } from '~/editor/core/editor_state.ts';
import { seenInSelection } from './block_rules.ts';

/** Whether all that is selected can be told which way to run. */
function isTextDirectionItemActive(state: EditorState): boolean {
  const { selection, blockTypes } = state;
  return (
    !!selection && seenInSelection(state, selection).every((node) => blockTypes.of(node)?.hasTextDirection)
  );
}

/** A toolbar's three directions. */
export const textDirectionItems = (['auto', 'ltr', 'rtl'] as const).map((direction) => ({
  id: `editor.text_direction_${direction}`,
  direction,
  isActive: isTextDirectionItemActive,
}));
