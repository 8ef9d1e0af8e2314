import { useRef } from 'react';
import styles from './scrim.module.css';
import { usePlace } from './use_page.ts';

interface ScrimProps {
  /** Any CSS colour. */
  color?: string | undefined;
  onTap: () => void;
}

/**
 * Covers everything beneath an open sheet, dialog or popover. Only a tap that also began here counts:
 * the end of the very touch that opened it doesn't close it again.
 */
export function Scrim({ color, onTap }: ScrimProps) {
  const beganHere = useRef(false);
  const { phase } = usePlace();
  return (
    <button
      type="button"
      tabIndex={-1}
      aria-hidden
      className={styles.scrim}
      data-phase={phase}
      data-scrim
      style={{ background: color }}
      onMouseDown={(event) => event.preventDefault()}
      onPointerDown={() => {
        beganHere.current = true;
      }}
      onClick={() => {
        if (beganHere.current) onTap();
        beganHere.current = false;
      }}
    />
  );
}
