import { convertBlockTo } from '~/editor/commands/convert_block.ts';
import { type Attributes, attributeOf } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { blockTypes } from '../blocks/block_types.ts';
import type { BlockChoice, BlockMenu, DocumentBlockType } from '../blocks/document_block_type.ts';

/** A button that turns the selected blocks into others, or back into paragraphs. */
export interface BlockButton {
  readonly label: () => string;
  readonly icon?: IconName;
  readonly isSelected: (state: EditorState) => boolean;
  readonly turn: (state: EditorState, selectionExtraInfo?: Attributes) => void;
}

/** The blocks that a menu offers, in the order of `blockTypes`. */
export const blocksOfferedIn = (menu: BlockMenu): readonly BlockButton[] =>
  blockTypes.flatMap((type) =>
    (type.choices ?? []).filter((choice) => choice.menu === menu).map((choice) => buttonFor(type, choice)),
  );

function buttonFor(type: DocumentBlockType, { label, icon, attributes }: BlockChoice): BlockButton {
  const isSelected = (state: EditorState) => isSelectionInBlockType(state, type, attributes);
  return {
    label: () => t(label),
    icon,
    isSelected,
    turn: (state, selectionExtraInfo) =>
      convertBlockTo(state, type.type, { isSelected: isSelected(state), attributes, selectionExtraInfo }),
  };
}

/** Whether the first selected block is of the type; a heading must also have the level that is given. */
function isSelectionInBlockType(
  state: EditorState,
  { type, variedBy }: DocumentBlockType,
  attributes: Attributes = {},
): boolean {
  const { selection } = state;
  const node = selection && state.getNodeAtPath(normalized(state, selection).start.path);
  if (node?.type !== type) return false;
  return !variedBy || attributeOf(node.attributes, variedBy) === attributes[variedBy];
}
