import { useSyncExternalStore } from 'react';
import { softKeyboard, watchSoftKeyboard } from '~/platform/soft_keyboard.ts';

/** In pixels: room for two or three lines of a table below its bars. */
const low = 360;

const isLow = (): boolean => window.innerHeight - softKeyboard().covered < low;

function followHeight(onChanged: () => void): () => void {
  const stopWatching = watchSoftKeyboard(onChanged);
  window.addEventListener('resize', onChanged);
  return () => {
    stopWatching();
    window.removeEventListener('resize', onChanged);
  };
}

/**
 * Whether so little of the window is free that what usually stands still has to scroll along: on a zoomed page, and
 * above the keyboard of a phone that lies on its side.
 */
export const useIsLow = (): boolean => useSyncExternalStore(followHeight, isLow);
