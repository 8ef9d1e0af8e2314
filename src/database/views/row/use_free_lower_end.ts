import { useEffect, useState, useSyncExternalStore } from 'react';
import { softKeyboard, watchSoftKeyboard } from '~/platform/soft_keyboard.ts';

/** Whether nothing takes the page's lower end: no keyboard, nor what the notes put into `place` with their sheets. */
export function useFreeLowerEnd(place: HTMLElement | null): boolean {
  const hasKeyboard = useSyncExternalStore(watchSoftKeyboard, () => softKeyboard().height > 0);
  const [isTaken, setTaken] = useState(false);
  useEffect(() => {
    if (!place) return;
    const observer = new ResizeObserver(() => setTaken(place.offsetHeight > 0));
    observer.observe(place);
    return () => observer.disconnect();
  }, [place]);
  return !hasKeyboard && !isTaken;
}
