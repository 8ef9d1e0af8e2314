/*
 * Draws a menu row that acts as a switch. It keeps no state: `value` comes from the parent, and a
 * tap hands the opposite to `onChanged`, so the row changes only once the parent passes that back.
 */
import { RowButton } from '../elements/row_button.tsx';
import { StyledText } from '../elements/styled_text.tsx';
import { type IconName, SvgIcon } from '../icons/svg_icon.tsx';
import menuCss from './menu.module.css';
import css from './toggle_row.module.css';

interface ToggleRowProps {
  readonly icon?: IconName;
  readonly title: string;
  readonly value: boolean;
  /**
   * Gets the wanted value, not the present one: `false` after a tap on a row that is on.
   */
  readonly onChanged: (value: boolean) => void;
}

/** A row of a menu that switches something on or off. */
export const ToggleRow = ({ icon, title, value, onChanged }: ToggleRowProps) => (
  <RowButton
    fillRow
    className={menuCss.row}
    role="switch"
    isSelected={value}
    iconPadding={8}
    leftIcon={icon && <SvgIcon icon={icon} color="var(--icon-2)" />}
    rightIcon={<span className={css.toggle} data-on={value || undefined} />}
    onTap={() => onChanged(!value)}
  >
    <StyledText fontSize={13} lineHeight={20} overflow="ellipsis" color="var(--text-strong)">
      {title}
    </StyledText>
  </RowButton>
);
