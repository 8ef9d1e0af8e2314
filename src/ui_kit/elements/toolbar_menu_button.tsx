import type { CSSProperties } from 'react';
import { type IconName, SvgIcon } from '../icons/svg_icon.tsx';
import { classes } from './classes.ts';
import { StyledText } from './styled_text.tsx';
import { TapArea } from './tap_area.tsx';
import css from './toolbar_menu_button.module.css';

type Corner = 'topLeft' | 'topRight' | 'bottomRight' | 'bottomLeft';

interface MobileToolbarMenuButtonProps {
  /** Width and height on a phone 375 wide; all lengths grow with the phone. */
  size: readonly [width: number, height: number];
  /** The name that a screen reader says. */
  label: string;
  onTap: () => void;
  icon?: IconName;
  text?: string;
  fontFamily?: string;
  /** Left out for a button that does something and stays as it is. */
  isSelected?: boolean | undefined;
  /** False greys the button out and ignores its taps; true shows the icon's own colours. */
  iconState?: boolean;
  backgroundColor?: string;
  /** Which corners are round, all by default. */
  corners?: readonly Corner[];
  padding?: number;
  textPadding?: number;
  showDownArrow?: boolean;
  showRightArrow?: boolean;
}

const phone = (length: number) => `calc(${length} * var(--px))`;

/** A button of the menus above the phone's toolbar. */
export function MobileToolbarMenuButton({
  size: [width, height],
  label,
  onTap,
  icon,
  text,
  fontFamily,
  isSelected,
  iconState,
  backgroundColor = 'var(--toolbar-7)',
  corners = ['topLeft', 'topRight', 'bottomRight', 'bottomLeft'],
  padding = 0,
  textPadding = 0,
  showDownArrow = false,
  showRightArrow = false,
}: MobileToolbarMenuButtonProps) {
  if (!icon && text === undefined) throw new Error('icon and text cannot be null at the same time');
  const color =
    iconState === false ? 'var(--toolbar-10)' : `var(--${isSelected ? 'on-toolbar-8' : 'toolbar-9'})`;
  const radius = (corner: Corner) => (corners.includes(corner) ? phone(12) : 0);
  const style: CSSProperties = {
    inlineSize: phone(width),
    blockSize: phone(height),
    paddingBlock: phone(padding),
    color,
    background: isSelected ? 'var(--toolbar-8)' : backgroundColor,
    borderStartStartRadius: radius('topLeft'),
    borderStartEndRadius: radius('topRight'),
    borderEndEndRadius: radius('bottomRight'),
    borderEndStartRadius: radius('bottomLeft'),
  };
  return (
    <TapArea
      label={label}
      onTap={onTap}
      disabled={iconState === false}
      aria-pressed={isSelected}
      className={classes(css.button, icon && css.centred)}
      style={style}
    >
      {icon ? (
        <SvgIcon icon={icon} size={phone(20)} keepColors={iconState === true} />
      ) : (
        <span
          className={css.text}
          style={{ paddingInline: `${phone(textPadding)} ${phone(showRightArrow ? 30 : textPadding)}` }}
        >
          <StyledText fontSize="min(16px, 17.5 * var(--px))" overflow="ellipsis" fontFamily={fontFamily}>
            {text}
          </StyledText>
        </span>
      )}
      {showDownArrow && <SvgIcon icon="16x/m_aa_down_arrow" size={phone(5)} className={css.down} />}
      {showRightArrow && <SvgIcon icon="16x/m_aa_arrow_right" size={phone(16)} className={css.right} />}
    </TapArea>
  );
}
