import { useSyncExternalStore } from 'react';
import { softKeyboard, watchSoftKeyboard } from '~/platform/soft_keyboard.ts';

/** How much of the screen's lower end the soft keyboard covers. */
export const useKeyboardInset = (): number =>
  useSyncExternalStore(watchSoftKeyboard, () => softKeyboard().covered);
