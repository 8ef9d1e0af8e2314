/*
 * Draws what surrounds a dialog's content: a scrim that dismisses on a tap, and the box that
 * screen readers know as a modal dialog. openDialog draws it in a layer of the page stack, whose
 * phase and motion it takes up here.
 */
import { type ReactNode, useRef } from 'react';
import { useKeyboardPlace } from '../sheet/keyboard_place.ts';
import { Scrim } from '../stack/scrim.tsx';
import { useMotion } from '../stack/use_motion.ts';
import { usePlace } from '../stack/use_page.ts';
import css from './dialog.module.css';

interface DialogFrameProps {
  label?: string | undefined;
  onDismiss: () => void;
  children: ReactNode;
}

export function DialogFrame({ label, onDismiss, children }: DialogFrameProps) {
  // Shared by useMotion and useKeyboardPlace, so it has to stay on the box itself. The inset from
  // the latter sets the bottom edge of the area around it.
  const frame = useRef<HTMLDivElement>(null);
  const { phase } = usePlace();
  useMotion(frame);
  return (
    <>
      <Scrim color="rgba(0, 0, 0, 0.4)" onTap={onDismiss} />
      <div className={css.middle} style={{ insetBlockEnd: useKeyboardPlace(frame).inset }}>
        <div
          ref={frame}
          className={css.dialog}
          data-phase={phase}
          role="dialog"
          tabIndex={-1}
          aria-modal="true"
          aria-label={label}
        >
          {children}
        </div>
      </div>
    </>
  );
}
