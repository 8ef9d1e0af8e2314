import type { PageStack } from './page_stack.ts';

let current: PageStack | undefined;

export const setCurrentStack = (stack: PageStack | undefined): void => {
  current = stack;
};

export const hasStack = (): boolean => current !== undefined;

/** The stack on screen. Whoever opens or closes something needs one. */
export function currentStack(): PageStack {
  if (!current) throw new Error('Nothing can be opened before a StackHost is on screen');
  return current;
}
