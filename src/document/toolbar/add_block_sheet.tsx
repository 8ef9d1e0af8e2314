import { services } from '~/base/services.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { MobileButtonGrid } from '~/ui_kit/pickers/mobile_button_grid.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { pageTypesKey } from '~/workspace/pages/page_types.tsx';
import { aiWriterTile } from '../ai/ai_panels.tsx';
import { hasWritingAI } from '../ai/ai_servers.ts';
import { blockTypes } from '../blocks/block_types.ts';
import type { AddBlockMenuItem } from '../blocks/document_block_type.ts';
import { insertBlock } from '../blocks/insert_block.ts';
import { dateTile, linkedDocumentTile } from '../mentions/tiles.ts';
import css from './add_block_sheet.module.css';
import { openTextSheet, toolbarSheet } from './open_text_sheet.tsx';

/** The same by day and by night, as are the icons on them. */
const tileColors = {
  blue: '#bac9ff',
  green: '#98f4cd',
  yellow: '#fdeda7',
  pink: '#ffb9ef',
  aqua: '#91eaf5',
  purple: '#cabdff',
};

/** What is no block itself is offered behind the blocks of these types. */
const tilesBehind: { readonly [type: string]: readonly AddBlockMenuItem[] } = {
  image: [dateTile],
  table: [linkedDocumentTile],
  link_preview: hasWritingAI ? [aiWriterTile] : [],
};

/** All that can be added, in the order of `blockTypes`. */
const tiles = blockTypes.flatMap((type) =>
  [...(type.tiles ?? []), ...(tilesBehind[type.type] ?? [])].map((tile: AddBlockMenuItem) => ({
    layout: tile.layout,
    value: tile.insert ?? ((state: EditorState) => insertBlock(state, type, tile.attributes)),
    icon: tile.icon,
    label: tile.label,
    backgroundColor: tileColors[tile.color],
  })),
);

/** Offers a tile for each kind of block, and adds the one that is chosen. */
export async function showAddBlockSheet(state: EditorState): Promise<void> {
  const { layouts } = services.get(pageTypesKey);
  const offered = tiles.filter(({ layout }) => layout === undefined || layouts.includes(layout));
  const insert = await openTextSheet<(state: EditorState) => void>(
    state,
    (close) => (
      <div className={css.tiles}>
        <MobileButtonGrid items={offered.map((tile) => ({ ...tile, label: t(tile.label) }))} onTap={close} />
      </div>
    ),
    { ...toolbarSheet, title: t('button.add'), withCloseButton: true, draggable: true },
  );
  insert?.(state);
}
