/*
 * Opens a popover at the selection with the tiles of addable blocks, and resolves with the chosen
 * tile's "add" function without calling it.
 */
import type { EditorState } from '~/editor/core/editor_state.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { BlockTiles } from '../add_block_sheet.tsx';
import type { BlockTile } from '../block_tiles.ts';
import css from './add_block_menu.module.css';
import { openTextPopover } from './open_text_popover.ts';

/** Offers all that can be added beside the caret. */
export async function openAddBlockMenu(state: EditorState): Promise<BlockTile['add'] | undefined> {
  const { selection } = state;
  // Without a selection there is no place to open at, so the answer is the same undefined as for
  // no choice.
  if (!selection) return undefined;
  return openTextPopover<BlockTile['add']>(state, {
    selection,
    label: t('button.add'),
    surface: { inlineSize: 320, maxBlockSize: 360, background: 'var(--toolbar-6)' },
    // The tiles call close with their value, which becomes the result of the promise.
    draw: (close) => (
      <div className={css.menu}>
        <BlockTiles onChosen={close} />
      </div>
    ),
  });
}
