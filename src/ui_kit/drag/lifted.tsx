import { DragOverlay } from '@dnd-kit/core';
import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import css from './drag.module.css';

/** What follows the finger, above everything else, so that no list's edge cuts it off. */
export function Lifted({ children, isFaint = false }: { children: ReactNode; isFaint?: boolean }) {
  const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
  return createPortal(
    <DragOverlay dropAnimation={isStill ? null : undefined} className={css.overlay}>
      {children && <div className={isFaint ? css.faint : css.lifted}>{children}</div>}
    </DragOverlay>,
    document.body,
  );
}
