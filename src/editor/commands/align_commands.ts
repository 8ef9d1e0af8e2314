/*
 * Reads the alignment that the selected blocks share, and offers three shortcuts that set one.
 * Reading takes the blocks seen in the normalized selection; setting passes a new `align` to
 * `updateNodesInSelection`. Without a selection, reading gives "left" and the shortcuts answer
 * 'ignored'.
 */
import { attributeOf } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { seenInSelection } from '../services/blocks/block_rules.ts';
import { CommandShortcutEvent } from '../services/keyboard/command_shortcut_event.ts';
import { updateNodesInSelection } from './update_nodes.ts';

export type Alignment = 'left' | 'center' | 'right';

/** How the selected blocks stand. Those that differ count as "left". */
export function alignmentOf(state: EditorState): Alignment {
  const { selection } = state;
  const nodes = selection ? seenInSelection(state, normalized(state, selection)) : [];
  const values = nodes.map(({ attributes }) => attributeOf(attributes, 'align'));
  // Blocks in front without an alignment are skipped, later ones are not: null, 'right' gives
  // index 1 and "right", while 'right', null fails the comparison. If none has one, the index is
  // -1, `align` is undefined and the answer "left".
  const first = values.findIndex((value) => value !== null);
  const align = values[first];
  const isCommon = values.slice(first).every((value) => value === align);
  return isCommon && (align === 'center' || align === 'right') ? align : 'left';
}

const aligning = (align: Alignment, command: string) =>
  new CommandShortcutEvent({
    key: `Align text to the ${align}`,
    command,
    description: `Align text to the ${align}`,
    handler: (state) => {
      if (!state.selection) return 'ignored';
      updateNodesInSelection(state, { align });
      return 'handled';
    },
  });

export const alignCommands = [
  aligning('left', 'ctrl+shift+l'),
  aligning('center', 'ctrl+shift+e'),
  aligning('right', 'ctrl+shift+r'),
];
