import type { ReactNode } from 'react';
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
}

/** The bar at the top of a page. */
export function NuvexAppBar({
  leadingType = 'back',
  onTapLeading,
  title,
  titleText = '',
  actions,
  showDivider = true,
}: NuvexAppBarProps) {
  useWindowTitle(titleText);
  const Leading = leadingButtons[leadingType];
  return (
    <header className={css.bar} data-divider={showDivider || undefined}>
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
