/*
 * Draws a tappable row with a title, an optional icon and the present value. The arrow comes with
 * the value: if that is undefined both are left out, while an empty string still gets the arrow. A
 * long value is cut with an ellipsis.
 */
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { type IconName, SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import css from './view_settings.module.css';

interface SettingRowProps {
  readonly icon?: IconName;
  readonly title: string;
  /** What is set at present. */
  readonly value?: string;
  /**
   * Left out, it means no border.
   */
  readonly showTopBorder?: boolean;
  readonly onTap: () => void;
}

/** A row that says what is set, and opens the choice. */
export const SettingRow = ({ icon, title, value, showTopBorder = false, onTap }: SettingRowProps) => (
  <NuvexOptionTile.Text
    title={title}
    showTopBorder={showTopBorder}
    leading={icon && <SvgIcon icon={icon} size={20} />}
    trailing={
      value !== undefined && (
        <span className={css.value}>
          <StyledText fontSize={16} lineHeight={22} overflow="ellipsis" color="var(--text-2)">
            {value}
          </StyledText>
          <SvgIcon icon="16x/arrow_right" size={18} />
        </span>
      )
    }
    onTap={onTap}
  />
);
