import type { CSSProperties, ReactNode } from 'react';
import { classes } from './classes.ts';
import css from './styled_text.module.css';

export interface StyledTextProps {
  children?: ReactNode;
  /** How a text that doesn't fit ends. Several lines always end in an ellipsis. */
  overflow?: 'clip' | 'ellipsis' | 'visible';
  fontSize?: number | string;
  fontWeight?: 400 | 500 | 600 | 700;
  /** In pixels; by default 1.43 times the size, as 20 is to 14. */
  lineHeight?: number | string;
  textAlign?: 'start' | 'center' | 'end';
  /** Infinity for as many lines as the text needs. */
  maxLines?: number;
  color?: string;
  decoration?: 'underline' | 'line-through';
  fontFamily?: string;
  className?: string;
  id?: string;
  /** The element to draw it as; a heading where it is one. */
  as?: 'span' | 'p' | 'h1' | 'h2' | 'h3' | 'label';
}

const length = (value: number | string | undefined) => (typeof value === 'number' ? `${value}px` : value);

/** A text in the app's type: one line of 14 by default. */
export function StyledText({
  as: Element = 'span',
  overflow = 'clip',
  maxLines = 1,
  fontSize = 14,
  fontWeight,
  lineHeight,
  textAlign,
  color,
  decoration,
  fontFamily,
  className,
  ...rest
}: StyledTextProps) {
  const style: CSSProperties = {
    display: maxLines > 1 && maxLines < Infinity ? undefined : 'block',
    fontSize,
    fontWeight: fontWeight ?? 'inherit',
    lineHeight: length(lineHeight) ?? 1.43,
    textAlign,
    color,
    textDecorationLine: decoration,
    fontFamily,
    WebkitLineClamp: maxLines > 1 && maxLines < Infinity ? maxLines : undefined,
  };
  const shape = maxLines === 1 ? css.line : maxLines < Infinity && css.lines;
  return <Element className={classes(css.text, shape, css[overflow], className)} style={style} {...rest} />;
}
