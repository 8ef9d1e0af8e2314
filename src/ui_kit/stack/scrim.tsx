import styles from './scrim.module.css';
import { usePlace } from './use_page.ts';

interface ScrimProps {
  /** Any CSS colour. */
  color?: string | undefined;
  onTap: (tap: { x: number; y: number }) => void;
}

/** Covers everything beneath an open sheet, dialog or popover. A tap on it usually closes them. */
export function Scrim({ color, onTap }: ScrimProps) {
  const { phase } = usePlace();
  return (
    <button
      type="button"
      tabIndex={-1}
      aria-hidden
      className={styles.scrim}
      data-phase={phase}
      style={{ background: color }}
      onMouseDown={(event) => event.preventDefault()}
      onClick={({ clientX, clientY }) => onTap({ x: clientX, y: clientY })}
    />
  );
}
