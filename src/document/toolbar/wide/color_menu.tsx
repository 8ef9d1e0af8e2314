/*
 * Opens a popover at the selection with the picker for text and background colours; the picker
 * applies the colour itself, so the promise only tells that the popover has closed.
 */
import type { EditorState } from '~/editor/core/editor_state.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { TextAndBackgroundColorPicker } from '../color_sheet.tsx';
import css from './color_menu.module.css';
import { openTextPopover, whilePopoverIsOpen } from './open_text_popover.ts';

/** Offers colours beside the selected words, and closes with the first choice. */
export async function openColorMenu(state: EditorState): Promise<void> {
  const { selection } = state;
  // Nothing is selected, so there is nothing to colour and nowhere to open.
  if (!selection) return;
  await openTextPopover(state, {
    selection,
    label: t('grid.selectOption.colorPanelTitle'),
    surface: { inlineSize: 300 },
    draw: (close) => (
      <div className={css.menu}>
        <TextAndBackgroundColorPicker state={state} extraInfo={whilePopoverIsOpen} onChosen={close} />
      </div>
    ),
  });
}
