/*
 * Shows a popover at a given box with rows for copy, paste and cut, and runs the chosen one on the
 * editor state.
 */
import type { EditorState } from '~/editor/core/editor_state.ts';
import { openPopover } from '~/ui_kit/popover/open_popover.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MenuActions } from '~/ui_kit/wide/menu_actions.tsx';
import { MenuRow } from '~/ui_kit/wide/menu_row.tsx';
import { copySelection, cutSelection } from '../clipboard/copy_selection.ts';
import { pasteClipboard } from '../clipboard/paste_content.ts';

const actions = [
  ['document.plugins.contextMenu.copy', copySelection],
  ['document.plugins.contextMenu.paste', pasteClipboard],
  ['document.plugins.contextMenu.cut', cutSelection],
] as const;

/** Opens a menu for a selection of several blocks. The browser's own only knows the text of one. */
export function openTextMenu(state: EditorState, place: DOMRect): void {
  const menu = openPopover({
    target: { getBoundingClientRect: () => place },
    surface: { minInlineSize: 140, padding: 6 },
    label: t('editor.text'),
    // `menu` is read only when a row is tapped, so drawing doesn't depend on `openPopover` having
    // returned.
    draw: () => (
      <MenuActions>
        {actions.map(([label, act]) => (
          <MenuRow
            key={label}
            title={t(label)}
            onTap={() => {
              // The action starts before the menu closes, and closing doesn't wait for it to
              // finish.
              void act(state);
              void menu.close();
            }}
          />
        ))}
      </MenuActions>
    ),
  });
}
