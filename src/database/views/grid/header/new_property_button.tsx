import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './grid_header.module.css';

/** Stands behind the fields' names. It lies over the grid, not in it: it heads no column. */
export const NewPropertyButton = ({ onTap }: { onTap: () => void }) => (
  <div className={css.behind}>
    <TapArea className={css.newProperty} takesDoubleTapAsOne onTap={onTap}>
      <SvgIcon icon="16x/add" size={18} />
      <StyledText maxLines={2}>{t('grid.field.newProperty')}</StyledText>
    </TapArea>
  </div>
);
