import { type RefObject, useEffect, useSyncExternalStore } from 'react';
import { softKeyboard, watchSoftKeyboard } from '~/platform/soft_keyboard.ts';

/** How much of the screen's lower end the soft keyboard covers. */
export const useKeyboardInset = (): number =>
  useSyncExternalStore(watchSoftKeyboard, () => softKeyboard().covered);

/** The same for a page that ends above the keyboard. What is being written in stays in sight. */
export function usePageAboveKeyboard(page: RefObject<HTMLElement | null>): number {
  const covered = useKeyboardInset();
  useEffect(() => {
    if (covered) page.current!.querySelector(':focus')?.scrollIntoView({ block: 'nearest' });
  }, [page, covered]);
  return covered;
}

/** What a page has to leave free for the keyboard, where it leaves the phone's lower inset free anyway. */
export const aboveKeyboard = (covered: number): string =>
  `max(0px, ${covered}px - env(safe-area-inset-bottom, 0px))`;
