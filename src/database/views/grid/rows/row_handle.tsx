import { type HTMLAttributes, useEffect, useEffectEvent, useRef } from 'react';
import { holdKeys } from '~/ui_kit/drag/hold_keys.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import css from './row_handle.module.css';

interface RowHandleProps extends HTMLAttributes<HTMLElement> {
  readonly ref: (handle: HTMLElement | null) => void;
  /** Lifts the row, as the space bar does with other things: the arrow keys then move it. */
  readonly isAskedToMove: boolean;
  readonly onMoving: () => void;
}

/** What a mouse holds a row by. A click opens what can be done with the row, which keys reach without it. */
export function RowHandle({ ref, isAskedToMove, onMoving, ...mouse }: RowHandleProps) {
  const handle = useRef<HTMLElement>(null);
  const lift = useEffectEvent(() => {
    handle.current?.dispatchEvent(new KeyboardEvent('keydown', { code: 'Space', bubbles: true }));
    onMoving();
  });
  useEffect(() => {
    if (!isAskedToMove) return undefined;
    const endHold = holdKeys();
    // Once the menu is gone, and with it the key that has chosen this.
    const timer = setTimeout(() => lift());
    return () => {
      clearTimeout(timer);
      endHold();
    };
  }, [isAskedToMove]);
  return (
    <td className={css.place} aria-hidden>
      <span
        ref={(element) => {
          handle.current = element;
          ref(element);
        }}
        className={css.handle}
        {...mouse}
      >
        <SvgIcon icon="16x/drag_element" size={16} color="var(--icon-2)" />
      </span>
    </td>
  );
}
