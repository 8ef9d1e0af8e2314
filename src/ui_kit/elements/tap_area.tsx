import type { ButtonHTMLAttributes, CSSProperties, ReactNode, Ref } from 'react';
import { classes } from './classes.ts';
import css from './tap_area.module.css';

export interface TapAreaProps
  extends Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'onClick' | 'onContextMenu' | 'type' | 'style'> {
  children?: ReactNode;
  onTap?: (() => void) | undefined;
  /** A click with the second mouse button. */
  onSecondaryTap?: (() => void) | undefined;
  /** The name that a screen reader says, where the content has no text of its own. */
  label?: string | undefined;
  /** For cards: shrinks a little while it is held. */
  shrinks?: boolean;
  /** For rows: how far the ink of a held one reaches past its text on both sides. */
  pressReach?: number;
  style?: CSSProperties | undefined;
  ref?: Ref<HTMLButtonElement>;
}

/** The one thing that can be tapped: every button, row and card is made of it. */
export function TapArea({
  onTap,
  onSecondaryTap,
  label,
  shrinks = false,
  pressReach,
  className,
  style,
  ...rest
}: TapAreaProps) {
  const reach = pressReach ? { '--press-reach': `${pressReach}px`, '--press-radius': '12px' } : undefined;
  return (
    <button
      {...rest}
      type="button"
      className={classes(
        css.area,
        shrinks && css.shrinking,
        pressReach !== undefined && css.reaching,
        className,
      )}
      style={{ ...reach, ...style }}
      aria-label={label}
      onClick={onTap && (() => onTap())}
      onContextMenu={
        onSecondaryTap &&
        ((event) => {
          event.preventDefault();
          onSecondaryTap();
        })
      }
    />
  );
}
