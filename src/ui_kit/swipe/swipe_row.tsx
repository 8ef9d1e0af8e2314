import { type ReactNode, useRef } from 'react';
import { giveHaptic } from '~/platform/haptics.ts';
import { classes } from '../elements/classes.ts';
import { TapArea } from '../elements/tap_area.tsx';
import { type IconName, SvgIcon } from '../icons/svg_icon.tsx';
import css from './swipe_row.module.css';
import { useSwipe } from './use_swipe.ts';

export interface SwipeAction {
  readonly icon: IconName;
  readonly iconSize: number;
  readonly label: string;
  /** Any CSS colour, behind the white icon. */
  readonly color: string;
  readonly onTap: () => void;
}

interface SwipeRowProps {
  actions: readonly SwipeAction[];
  children: ReactNode;
  className?: string;
}

/**
 * A row behind whose end a few actions wait for a finger to pull them in. They slide over the row, which
 * stays in place. People with a mouse, a keyboard or a screen reader need another way to the same actions.
 */
export function SwipeRow({ actions, children, className }: SwipeRowProps) {
  const row = useRef<HTMLDivElement>(null);
  const { isOut, close } = useSwipe(row, actions.length / 5);
  return (
    <div ref={row} className={classes(css.row, className)}>
      {children}
      {isOut && (
        <div className={css.pane} data-swipe-actions data-goes-when-tapped>
          {actions.map(({ icon, iconSize, label, color, onTap }) => (
            <TapArea
              key={label}
              className={css.action}
              style={{ background: color }}
              label={label}
              onTap={() => {
                giveHaptic('impact');
                close();
                onTap();
              }}
            >
              <SvgIcon icon={icon} size={iconSize} />
            </TapArea>
          ))}
        </div>
      )}
    </div>
  );
}
