import type { CSSProperties, ReactNode } from 'react';
import { classes } from './classes.ts';
import { StyledText, type StyledTextProps } from './styled_text.tsx';
import { TapArea } from './tap_area.tsx';
import css from './text_buttons.module.css';
import { TooltipWrapper } from './tooltip.tsx';

interface PlainTextButtonProps
  extends Pick<StyledTextProps, 'fontSize' | 'fontWeight' | 'overflow' | 'maxLines'> {
  text: string;
  /** Without it the button shows, and does nothing. */
  onPressed?: (() => void) | undefined;
  leftIcon?: ReactNode;
  fontColor?: string;
  fillColor?: string;
  padding?: string | number;
  radius?: string | number;
  mainAxisAlignment?: 'start' | 'center';
  tooltip?: string;
  className?: string;
  style?: CSSProperties;
}

/** A text as a button, as wide as its place. */
export function PlainTextButton({
  text,
  onPressed,
  leftIcon,
  fontColor,
  fillColor,
  padding = '8px',
  radius = 6,
  mainAxisAlignment = 'center',
  tooltip,
  className,
  style,
  fontSize,
  fontWeight,
  overflow = 'ellipsis',
  maxLines,
}: PlainTextButtonProps) {
  const button = (
    <TapArea
      onTap={onPressed}
      disabled={!onPressed}
      className={classes(css.plain, className)}
      style={{
        color: fontColor,
        background: fillColor,
        padding,
        borderRadius: radius,
        justifyContent: mainAxisAlignment,
        ...style,
      }}
    >
      {leftIcon}
      <StyledText fontSize={fontSize} fontWeight={fontWeight} overflow={overflow} maxLines={maxLines}>
        {text}
      </StyledText>
    </TapArea>
  );
  return tooltip ? <TooltipWrapper message={tooltip}>{button}</TooltipWrapper> : button;
}

interface RoundedTextButtonProps {
  title?: string;
  onPressed?: (() => void) | undefined;
  width?: number;
  height?: number;
  radius?: number;
  fillColor?: string;
  textColor?: string;
  fontSize?: number;
  leftIcon?: ReactNode;
  /** Only outlined, beside the one thing that the screen is about. */
  isQuiet?: boolean;
}

/** The filled button for the one thing that a screen is about. It grows with a long text. */
export function RoundedTextButton({
  title = '',
  width,
  height = 60,
  fillColor,
  textColor,
  isQuiet = false,
  ...rest
}: RoundedTextButtonProps) {
  return (
    <PlainTextButton
      {...rest}
      text={title}
      className={classes(css.rounded, isQuiet && css.quiet)}
      padding="6px 8px"
      fillColor={fillColor}
      fontColor={textColor}
      maxLines={Infinity}
      style={{ maxInlineSize: width, minBlockSize: height }}
    />
  );
}

/** A small button on quiet ground, such as a choice among few. */
export function CompactTextButton({ label, onTap }: { label: string; onTap?: () => void }) {
  return (
    <TapArea className={css.compact} onTap={onTap}>
      <StyledText overflow="ellipsis">{label}</StyledText>
    </TapArea>
  );
}
