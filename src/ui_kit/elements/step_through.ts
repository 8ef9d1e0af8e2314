import type { KeyboardEvent } from 'react';

const steps: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/** For `onKeyDown` of a list: the arrow keys lead from one of the things that are selected so to the next. */
export const stepThrough = (selector: string) => (event: KeyboardEvent<HTMLElement>) => {
  const step = steps[event.key];
  const things = [...event.currentTarget.querySelectorAll<HTMLElement>(selector)];
  const current = things.indexOf(event.target as HTMLElement);
  if (!step || current < 0) return;
  event.preventDefault();
  things.at((current + step) % things.length)!.focus();
};
