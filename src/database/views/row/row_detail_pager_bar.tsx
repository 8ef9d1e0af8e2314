import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { type IconName, SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './row_detail_pager_bar.module.css';
import type { Turn } from './use_turning.ts';

interface PagerBarProps {
  /** The place of the row on screen, from 0. */
  readonly index: number;
  readonly count: number;
  readonly turn: (by: Turn) => void;
  /** Where it doesn't lie over the page. */
  readonly className: string | undefined;
}

/** Says which of the view's rows is on screen, and leads to its neighbours. */
export const RowDetailPagerBar = ({ index, count, turn, className = css.bar }: PagerBarProps) => (
  <nav className={className} aria-label={t('grid.rowPage.rows')}>
    <TurnButton
      icon="16x/arrow_left"
      label={t('grid.rowPage.previous')}
      isOn={index > 0}
      onTap={() => turn(-1)}
    />
    <StyledText fontWeight={500} color="var(--text-strong)">
      <span role="status">
        {index + 1} / {count}
      </span>
    </StyledText>
    <TurnButton
      icon="16x/arrow_right"
      label={t('grid.rowPage.next')}
      isOn={index + 1 < count}
      onTap={() => turn(1)}
    />
  </nav>
);

interface TurnButtonProps {
  readonly icon: IconName;
  readonly label: string;
  readonly isOn: boolean;
  readonly onTap: () => void;
}

/** At the list's end it stays where it is and keeps the focus. */
const TurnButton = ({ icon, label, isOn, onTap }: TurnButtonProps) => (
  <TapArea className={css.button} label={label} aria-disabled={!isOn} onTap={isOn ? onTap : undefined}>
    <SvgIcon icon={icon} size={20} />
  </TapArea>
);
