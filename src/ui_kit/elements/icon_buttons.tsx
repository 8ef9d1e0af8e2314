import type { CSSProperties, ReactNode } from 'react';
import { classes } from './classes.ts';
import css from './icon_buttons.module.css';
import { TapArea } from './tap_area.tsx';
import { TooltipWrapper } from './tooltip.tsx';

interface HoverIconButtonProps {
  icon: ReactNode;
  /** The button's name, for a screen reader and as the tooltip. */
  tooltipText: string;
  /** Without it the button is disabled. */
  onPressed?: (() => void) | undefined;
  width: number;
  height?: number;
  fillColor?: string;
  iconPadding?: number;
  radius?: number | string;
  preferBelow?: boolean;
  /** For buttons that switch something: whether it is on. */
  isSelected?: boolean;
  className?: string;
  style?: CSSProperties;
}

/** An icon as a button. Its drawing may be small: a finger finds 44 by 44 all the same. */
export function HoverIconButton({
  icon,
  tooltipText,
  onPressed,
  width,
  height = width,
  fillColor,
  iconPadding = 0,
  radius = 6,
  preferBelow = true,
  isSelected,
  className,
  style,
}: HoverIconButtonProps) {
  return (
    <TooltipWrapper message={tooltipText} preferBelow={preferBelow} waitDuration={0}>
      <TapArea
        label={tooltipText}
        onTap={onPressed}
        disabled={!onPressed}
        aria-pressed={isSelected}
        className={classes(css.button, className)}
        style={{
          inlineSize: width,
          blockSize: height,
          padding: iconPadding,
          borderRadius: radius,
          background: fillColor,
          ...style,
        }}
      >
        {icon}
      </TapArea>
    </TooltipWrapper>
  );
}

interface SmallIconButtonProps {
  icon: ReactNode;
  label: string;
  onPressed?: (() => void) | undefined;
}

/** An icon button without frame or tooltip, for the end of a text field, which keeps the focus and its keyboard. */
export function SmallIconButton({ icon, label, onPressed }: SmallIconButtonProps) {
  return (
    <TapArea
      label={label}
      onTap={onPressed}
      disabled={!onPressed}
      className={classes(css.button, css.small)}
      onMouseDown={(event) => event.preventDefault()}
    >
      {icon}
    </TapArea>
  );
}
