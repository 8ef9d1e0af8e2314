import type { Attributes } from '~/editor/core/attributes.ts';
import type { BlockType } from '~/editor/core/block_type.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import type { TextKey } from '~/ui_kit/translations/index.ts';
import type { ViewLayoutPB } from '~proto/folder_pb.ts';

/**
 * Where blocks are offered: on the keyboard's toolbar, and in the "Aa" menu in its first row, among the
 * lists, or behind them.
 */
export type BlockMenu = 'toolbar' | 'kinds' | 'lists' | 'others';

/** One button that makes a block of the type. */
export type BlockChoice = {
  readonly menu: BlockMenu;
  readonly label: TextKey;
  /** Without one the label itself is shown. */
  readonly icon?: IconName;
  /** What the block then has besides its text. */
  readonly attributes?: Attributes;
};

/** One tile of the sheet that adds blocks. */
export type AddBlockMenuItem = {
  readonly label: TextKey;
  readonly icon: IconName;
  /** Other words by which people look for it, in English: as they know it from elsewhere. */
  readonly keywords?: readonly string[];
  readonly color: 'blue' | 'green' | 'yellow' | 'pink' | 'aqua' | 'purple';
  /** What the new block has besides its text. */
  readonly attributes?: Attributes;
  /** The kind of page that it shows: the tile is there as soon as something draws such pages. */
  readonly layout?: ViewLayoutPB;
  /** What it does in place of `insertBlock`, such as to ask for a picture first. */
  readonly insert?: (state: EditorState) => void;
};

/** A row that only this kind of block has in the sheet that acts on it. */
type BlockActionRow = {
  readonly label: TextKey;
  readonly icon: IconName;
  /** Left out where it's offered for every block of the kind. */
  readonly isOffered?: (node: Node) => boolean;
  /** Called when the sheet has closed. */
  readonly run: (state: EditorState, node: Node) => void;
};

/** The record of a kind of block as this app has it: with the names and icons that its menus show. */
export type DocumentBlockType = BlockType & {
  /** A heading has one for each level. */
  readonly choices?: readonly BlockChoice[];
  readonly tiles?: readonly AddBlockMenuItem[];
  /** They stand among what can be done with any block, before the row that deletes it. */
  readonly actions?: readonly BlockActionRow[];
  /** Whether people choose where it stands between the edges of the page. */
  readonly hasAlignment?: boolean;
  /** Whether people choose the colour behind it. */
  readonly hasColor?: boolean;
};
