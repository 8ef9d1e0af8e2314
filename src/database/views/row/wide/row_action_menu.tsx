/*
 * Draws the offered actions as rows of a popover and answers with the picked one. The menu carries
 * nothing out itself: a pick only closes the popover with that action, and the caller acts on the
 * result.
 */
import { openPopover } from '~/ui_kit/popover/open_popover.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MenuActions } from '~/ui_kit/wide/menu_actions.tsx';
import { MenuRow } from '~/ui_kit/wide/menu_row.tsx';
import type { OfferedActions, RowAction } from '../row_actions.tsx';

/** Offers what can be done to a row beside what was clicked. */
export function openRowActionMenu(place: Element, offered: OfferedActions): Promise<RowAction | undefined> {
  const menu = openPopover({
    target: place,
    offset: { x: 0, y: 4 },
    surface: { minInlineSize: 160, maxInlineSize: 240, maxBlockSize: 600, padding: 6 },
    label: t('titleBar.actions'),
    // The handler runs on a pick, when `menu` is already assigned. The label is also the key, so
    // labels must differ within one menu.
    draw: () => (
      <MenuActions>
        {offered((action) => void menu.close(action)).map(({ label, ...action }) => (
          <MenuRow key={label} title={label} {...action} />
        ))}
      </MenuActions>
    ),
  });
  return menu.result as Promise<RowAction | undefined>;
}
