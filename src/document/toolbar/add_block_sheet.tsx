import { logError } from '~/bridge/log.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { MobileButtonGrid } from '~/ui_kit/pickers/mobile_button_grid.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import css from './add_block_sheet.module.css';
import { type BlockTile, offeredTiles } from './block_tiles.ts';
import { openTextSheet, toolbarSheet } from './open_text_sheet.tsx';

/** Offers a tile for each kind of block, and adds the one that is chosen. */
export async function showAddBlockSheet(state: EditorState): Promise<void> {
  // When the menu can't be loaded, the sheet takes its place, which is there already.
  const beside = hasMouse() ? await import('./wide/add_block_menu.tsx').catch(logError) : undefined;
  const ask = beside ? beside.openAddBlockMenu : openAddBlockSheet;
  const insert = await ask(state);
  insert?.(state);
}

const openAddBlockSheet = (state: EditorState) =>
  openTextSheet<BlockTile['add']>(state, (close) => <BlockTiles onChosen={close} />, {
    ...toolbarSheet,
    title: t('button.add'),
    withCloseButton: true,
    draggable: true,
  });

export function BlockTiles({ onChosen }: { onChosen: (add: BlockTile['add']) => void }) {
  const items = offeredTiles().map((tile) => ({ ...tile, value: tile.add, label: t(tile.label) }));
  return (
    <div className={css.tiles}>
      <MobileButtonGrid items={items} onTap={onChosen} />
    </div>
  );
}
