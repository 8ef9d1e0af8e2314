import { useSyncExternalStore } from 'react';

/**
 * A window is wide when it has room for a table and a pointer that can rest on things. A phone on its side has the
 * room, but not the pointer. Style sheets ask with the same words.
 */
export const wideWindow = '(width >= 900px) and (hover: hover)';

export const isWide = (): boolean => matchMedia(wideWindow).matches;

function subscribe(onChanged: () => void): () => void {
  const rule = matchMedia(wideWindow);
  rule.addEventListener('change', onChanged);
  return () => rule.removeEventListener('change', onChanged);
}

/** Draws the element again when the window has become wide or narrow. */
export const useIsWide = (): boolean => useSyncExternalStore(subscribe, isWide);
