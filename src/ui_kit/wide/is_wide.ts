import { useSyncExternalStore } from 'react';

/**
 * A window is wide when it has room for a table and a pointer that can rest on things. A phone on its side has the
 * room, but not the pointer. Style sheets ask with the same words.
 */
export const wideWindow = '(width >= 900px) and (hover: hover)';

export const isWide = (): boolean => matchMedia(wideWindow).matches;

const follow = (rule: string) => (onChanged: () => void) => {
  const list = matchMedia(rule);
  list.addEventListener('change', onChanged);
  return () => list.removeEventListener('change', onChanged);
};

const followWidth = follow(wideWindow);

/** Draws the element again when the window has become wide or narrow. */
export const useIsWide = (): boolean => useSyncExternalStore(followWidth, isWide);

/** What depends on the mouse alone, such as what a thing is held by, asks for this: half a screen is a narrow window. */
const mouse = '(hover: hover)';
const followMouse = follow(mouse);
export const useHasMouse = (): boolean => useSyncExternalStore(followMouse, () => matchMedia(mouse).matches);
