import { useSyncExternalStore } from 'react';
import { softKeyboard, watchSoftKeyboard } from '~/platform/soft_keyboard.ts';

/** How much of the screen's lower end the soft keyboard covers. */
export const useKeyboardInset = (): number =>
  useSyncExternalStore(watchSoftKeyboard, () => softKeyboard().covered);

/** What a page has to leave free for the keyboard, where it leaves the phone's lower inset free anyway. */
export const aboveKeyboard = (covered: number): string =>
  `max(0px, ${covered}px - env(safe-area-inset-bottom, 0px))`;
