import { DragOverlay } from '@dnd-kit/core';
import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { classes } from '../elements/classes.ts';
import css from './drag.module.css';

interface LiftedProps {
  children: ReactNode;
  /** A small copy, as wide as it needs to be, while the thing itself stays where it is. */
  isCopy?: boolean;
  /** Whether it glides to the thing's place when it is let go. */
  glidesBack?: boolean;
  grows?: boolean | undefined;
}

const asItIs = { width: 'max-content', height: 'auto' };

/** What follows the finger, above everything else, so that no list's edge cuts it off. */
export function Lifted({ children, isCopy = false, glidesBack = true, grows = false }: LiftedProps) {
  const isStill = !glidesBack || matchMedia('(prefers-reduced-motion: reduce)').matches;
  return createPortal(
    <DragOverlay
      dropAnimation={isStill ? null : undefined}
      className={css.overlay}
      style={isCopy ? asItIs : undefined}
    >
      {children && (
        <div className={isCopy ? css.faint : classes(css.lifted, grows && css.growing)}>{children}</div>
      )}
    </DragOverlay>,
    document.body,
  );
}
