import type { EditorState } from '~/editor/core/editor_state.ts';
import { MobileButtonGrid } from '~/ui_kit/pickers/mobile_button_grid.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './add_block_sheet.module.css';
import { offeredTiles } from './block_tiles.ts';
import { openTextSheet, toolbarSheet } from './open_text_sheet.tsx';

/** Offers a tile for each kind of block, and adds the one that is chosen. */
export async function showAddBlockSheet(state: EditorState): Promise<void> {
  const items = offeredTiles().map((tile) => ({ ...tile, value: tile.add, label: t(tile.label) }));
  const insert = await openTextSheet<(state: EditorState) => void>(
    state,
    (close) => (
      <div className={css.tiles}>
        <MobileButtonGrid items={items} onTap={close} />
      </div>
    ),
    { ...toolbarSheet, title: t('button.add'), withCloseButton: true, draggable: true },
  );
  insert?.(state);
}
