import type { CSSProperties, ReactNode } from 'react';
import { classes } from './classes.ts';
import css from './row_button.module.css';
import { TapArea, type TapAreaProps } from './tap_area.tsx';

export interface RowButtonProps
  extends Pick<
    TapAreaProps,
    'onTap' | 'onSecondaryTap' | 'label' | 'pressReach' | 'className' | 'role' | 'aria-expanded'
  > {
  children?: ReactNode;
  leftIcon?: ReactNode;
  rightIcon?: ReactNode;
  /** Buttons at the end of the row; they keep their own taps. */
  actions?: ReactNode;
  /** CSS padding around the row's content. */
  margin?: string | number;
  radius?: string | number;
  /** Takes its own width, whatever its surroundings. */
  useIntrinsicWidth?: boolean;
  /** The row looks the same, but answers no tap. */
  disable?: boolean;
  leftIconSize?: number;
  /** The child takes all width that the icons leave. */
  expandText?: boolean;
  mainAxisAlignment?: 'start' | 'center' | 'end' | 'space-between';
  showDefaultBorder?: boolean;
  /** The gap after the left icon. */
  iconPadding?: number;
  fillRow?: boolean;
  /** For rows that choose: says that this one is chosen. */
  isSelected?: boolean;
  style?: CSSProperties;
}

/** Icon, text, icon in a row that can be tapped: `[left] text … [right] [actions]`. */
export function RowButton({
  children,
  leftIcon,
  rightIcon,
  actions,
  margin = '4px 6px',
  radius = 6,
  useIntrinsicWidth = false,
  disable = false,
  leftIconSize = 16,
  expandText = true,
  mainAxisAlignment = 'center',
  showDefaultBorder = false,
  iconPadding = 6,
  fillRow = false,
  isSelected,
  className,
  style,
  ...rest
}: RowButtonProps) {
  const row = (
    <TapArea
      {...rest}
      aria-pressed={rest.role ? undefined : isSelected}
      aria-checked={rest.role ? isSelected : undefined}
      disabled={disable}
      className={classes(
        css.row,
        fillRow && css.filling,
        useIntrinsicWidth && css.intrinsic,
        showDefaultBorder && css.bordered,
        className,
      )}
      style={{ padding: margin, borderRadius: radius, justifyContent: mainAxisAlignment, ...style }}
    >
      {leftIcon && (
        <span
          className={css.icon}
          style={{ inlineSize: leftIconSize, blockSize: leftIconSize, marginInlineEnd: iconPadding }}
        >
          {leftIcon}
        </span>
      )}
      <span className={classes(css.child, expandText && css.expanding)}>{children}</span>
      {rightIcon && (
        <span className={css.icon} style={{ marginInlineStart: 6 }}>
          {rightIcon}
        </span>
      )}
    </TapArea>
  );
  if (!actions) return row;
  return (
    <div className={css.withActions} style={{ borderRadius: radius }}>
      {row}
      <div className={css.actions}>{actions}</div>
    </div>
  );
}
