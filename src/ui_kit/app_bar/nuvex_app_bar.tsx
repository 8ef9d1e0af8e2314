import { type ReactNode, useSyncExternalStore } from 'react';
import { softKeyboard, watchSoftKeyboard } from '~/platform/soft_keyboard.ts';
import { StyledText } from '../elements/styled_text.tsx';
import { useWindowTitle } from '../stack/use_page.ts';
import css from './app_bar.module.css';
import { AppBarBackButton, AppBarCancelButton, AppBarCloseButton } from './app_bar_buttons.tsx';

const leadingButtons = {
  back: AppBarBackButton,
  close: AppBarCloseButton,
  cancel: AppBarCancelButton,
};

interface NuvexAppBarProps {
  leadingType?: keyof typeof leadingButtons;
  /** By default the leading button closes the page. */
  onTapLeading?: () => void;
  title?: ReactNode;
  /** Shown where there is no `title`. The window is called so, too. */
  titleText?: string;
  actions?: ReactNode;
  showDivider?: boolean;
  /** For pages that are written on: on a phone that lies on its side, the bar leaves its room to the text. */
  givesWay?: boolean;
}

/** Where the keyboard leaves less than this, each line counts. */
const low = 300;

const isLow = () => {
  const { height, covered } = softKeyboard();
  return height > 0 && window.innerHeight - covered < low;
};

/** The bar at the top of a page. */
export function NuvexAppBar({
  leadingType = 'back',
  onTapLeading,
  title,
  titleText = '',
  actions,
  showDivider = true,
  givesWay = false,
}: NuvexAppBarProps) {
  useWindowTitle(titleText);
  const isAway = useSyncExternalStore(watchSoftKeyboard, isLow) && givesWay;
  const Leading = leadingButtons[leadingType];
  return (
    <header
      className={css.bar}
      hidden={isAway}
      data-divider={showDivider || undefined}
      data-gives-way={givesWay || undefined}
    >
      <div className={css.start} data-type={leadingType} data-leads-back>
        <Leading onTap={onTapLeading} />
      </div>
      <div className={css.title}>
        {title ?? (
          <StyledText as="h1" fontSize={15} fontWeight={500} lineHeight={20} overflow="ellipsis">
            {titleText}
          </StyledText>
        )}
      </div>
      <div className={css.actions}>{actions}</div>
    </header>
  );
}
