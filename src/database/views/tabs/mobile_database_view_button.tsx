import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import type { View } from '~/workspace/views/view_cache.ts';
import { nameColor, ViewIcon, viewName } from '~/workspace/views/view_icon.tsx';
import { openDatabaseViewList } from '../view_list/database_view_list_sheet.tsx';
import css from './database_tab_bar.module.css';
import type { DatabaseTabs } from './database_tabs.ts';

/** Says which view of a table is shown, and opens the list of all of them. */
export const MobileDatabaseViewButton = ({ view, tabs }: { view: View; tabs: DatabaseTabs }) => (
  <TapArea
    data-surface
    className={css.viewButton}
    aria-haspopup="dialog"
    onTap={() => void openDatabaseViewList(tabs)}
  >
    <ViewIcon view={view} size={16} />
    <StyledText
      className={css.viewName}
      fontSize={13}
      fontWeight={500}
      overflow="ellipsis"
      color={nameColor(view)}
    >
      {viewName(view)}
    </StyledText>
    <SvgIcon icon="16x/arrow_down" size={14} />
  </TapArea>
);
