import { services } from '~/base/services.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { pageTypesKey } from '~/workspace/pages/page_types.tsx';
import { aiWriterTile } from '../ai/ai_panels.tsx';
import { hasWritingAI } from '../ai/ai_servers.ts';
import { blockTypes } from '../blocks/block_types.ts';
import type { AddBlockMenuItem } from '../blocks/document_block_type.ts';
import { insertBlock } from '../blocks/insert_block.ts';
import { dateTile, linkedDocumentTile } from '../mentions/tiles.ts';

/** The same by day and by night, as are the icons on them. */
const tileColors = {
  blue: '#bac9ff',
  green: '#98f4cd',
  yellow: '#fdeda7',
  pink: '#ffb9ef',
  aqua: '#91eaf5',
  purple: '#cabdff',
};

export type BlockTile = Pick<AddBlockMenuItem, 'label' | 'icon' | 'keywords'> & {
  readonly backgroundColor: string;
  readonly add: (state: EditorState) => void;
};

/** What is no block itself is offered behind the blocks of these types. */
const tilesBehind: { readonly [type: string]: readonly AddBlockMenuItem[] } = {
  image: [dateTile],
  table: [linkedDocumentTile],
  link_preview: hasWritingAI ? [aiWriterTile] : [],
};

const tiles = blockTypes.flatMap((type) =>
  [...(type.tiles ?? []), ...(tilesBehind[type.type] ?? [])].map((tile: AddBlockMenuItem) => ({
    ...tile,
    backgroundColor: tileColors[tile.color],
    add: tile.insert ?? ((state: EditorState) => void insertBlock(state, type, tile.attributes)),
  })),
);

/** All that can be added, in the order of `blockTypes`. */
export function offeredTiles(): readonly BlockTile[] {
  const { layouts } = services.get(pageTypesKey);
  return tiles.filter(({ layout }) => layout === undefined || layouts.includes(layout));
}
