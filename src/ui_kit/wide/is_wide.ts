import { useSyncExternalStore } from 'react';

/**
 * A window is wide when it has room for a table and a pointer that can rest on things. A phone on its side has the
 * room, but not the pointer. Style sheets ask with the same words.
 */
export const wideWindow = '(width >= 900px) and (hover: hover)';

export const isWide = (): boolean => matchMedia(wideWindow).matches;

/**
 * For what depends on the mouse and not on the window's width: handles, keys, menus and editors beside things. Half a
 * screen is a narrow window, too. Some phones claim that a finger can hover, but none that it is fine. Style sheets ask
 * with the same words.
 */
export const mouse = '(hover: hover) and (pointer: fine)';

export const hasMouse = (): boolean => matchMedia(mouse).matches;

/** Draws the element again when the window gives another answer. */
export function useWindow(has: () => boolean): boolean {
  return useSyncExternalStore(followWindow, has);
}

function followWindow(onChanged: () => void): () => void {
  const lists = [wideWindow, mouse].map((rule) => matchMedia(rule));
  for (const list of lists) list.addEventListener('change', onChanged);
  return () => {
    for (const list of lists) list.removeEventListener('change', onChanged);
  };
}

export const useIsWide = (): boolean => useWindow(isWide);
export const useHasMouse = (): boolean => useWindow(hasMouse);
