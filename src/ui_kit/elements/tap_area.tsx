import { type ButtonHTMLAttributes, type CSSProperties, type ReactNode, type Ref, useRef } from 'react';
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
  /** A second tap that follows quickly belongs to the first: for what makes something new. */
  takesDoubleTapAsOne?: boolean;
  /** For cards: shrinks a little while it is held. */
  shrinks?: boolean;
  /** For rows: how far the ink of a held one reaches past its text on both sides. */
  pressReach?: number;
  style?: CSSProperties | undefined;
  ref?: Ref<HTMLButtonElement>;
}

/** Two taps within this time are one gesture, in milliseconds. */
const doubleTap = 400;

/** The one thing that can be tapped: every button, row and card is made of it. */
export function TapArea({
  onTap,
  onSecondaryTap,
  label,
  takesDoubleTapAsOne = false,
  shrinks = false,
  pressReach,
  className,
  style,
  ...rest
}: TapAreaProps) {
  const lastTap = useRef(Number.NEGATIVE_INFINITY);
  const isSecond = ({ timeStamp }: { timeStamp: number }) =>
    takesDoubleTapAsOne && timeStamp - lastTap.current < doubleTap;
  const tap = (event: { timeStamp: number }) => {
    const isNew = !isSecond(event);
    lastTap.current = event.timeStamp;
    if (isNew) onTap?.();
  };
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
      // What the first one has made may have the focus by now.
      onMouseDown={
        takesDoubleTapAsOne ? (event) => isSecond(event) && event.preventDefault() : rest.onMouseDown
      }
      onClick={onTap && tap}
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
