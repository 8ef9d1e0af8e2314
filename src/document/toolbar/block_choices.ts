/*
 * Makes the buttons that convert blocks out of the choices that the block types declare.
 * `blocksOfferedIn` picks those of one menu, and `buttonFor` binds each to its type and
 * attributes, so a button needs only the editor's state to work.
 */
import { convertBlockTo, isConvertedTo } from '~/editor/commands/convert_block.ts';
import type { Attributes } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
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

const buttonFor = ({ type }: DocumentBlockType, { label, icon, attributes }: BlockChoice): BlockButton => ({
  // Looked up at each call, so a button that is kept does not hold on to an old text.
  label: () => t(label),
  icon,
  // Asks about the same type and attributes that `turn` converts to.
  isSelected: (state) => isConvertedTo(state, type, attributes),
  turn: (state, selectionExtraInfo) => convertBlockTo(state, type, { attributes, selectionExtraInfo }),
});
