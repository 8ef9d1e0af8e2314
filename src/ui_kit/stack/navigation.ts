import type { ReactNode } from 'react';
import { dismissShownMessage } from '../message_bar/messages.ts';
import type { Address } from './address.ts';
import { currentStack, hasStack } from './current_stack.ts';
import type { PageMotion } from './route_table.ts';

/** Opens a page on top of what is open. */
export function push(address: Address): void {
  // Its way back is there.
  dismissShownMessage('top');
  currentStack().push(address);
}

/**
 * Opens a page and resolves with the value it is closed with; undefined when the person just went
 * back. A page that needs more than its address can say, such as a callback or a draft, is given as a
 * function that draws it. Such a page doesn't survive a reload; the page beneath it does.
 */
export async function pushForResult<T>(
  page: Address | (() => ReactNode),
  options: { motion?: PageMotion } = {},
): Promise<T | undefined> {
  const stack = currentStack();
  const layer =
    typeof page === 'string'
      ? stack.push(page)
      : stack.open({ draw: page, isPage: true, motion: options.motion ?? 'slide' });
  if (layer) layer.isAwaited = true;
  return layer?.result as Promise<T | undefined>;
}

/** Leaves everything that is open for this page. False when something that was asked would not close. */
export const navigate = (address: Address): Promise<boolean> => currentStack().go(address);

/** Whether "back" has something to end: else it leads out of the app. */
export const canPop = (): boolean => hasStack() && currentStack().canGoBack;

/** Does what "back" does: ends what was opened last. False when there is nothing to end or it would not close. */
export const pop = (): Promise<boolean> => currentStack().goBack();

/** Resolves once a reload would show what is open now, and nothing that has just been closed. */
export const written = (): Promise<void> => currentStack().written();

/** Called by the entrance once the person is let in: opens what a reload interrupted, or the address, whatever it says. */
export const resume = (address: string): void => currentStack().resume(address);
