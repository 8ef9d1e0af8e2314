import type { KeyboardEvent } from 'react';
import { isBrowsersKey } from '~/platform/is_browsers_key.ts';
import { inReadingOrder } from './is_reversed.ts';

type Steps = Readonly<Record<string, number>>;

const upAndDown: Steps = { ArrowDown: 1, ArrowUp: -1 };

/** For things that stand side by side, too. */
export const allWays: Steps = { ...upAndDown, ArrowRight: 1, ArrowLeft: -1 };

/** For `onKeyDown` of a list: the arrow keys lead from one of the things that are selected so to the next. */
export const stepThrough =
  (selector: string, steps = upAndDown) =>
  (event: KeyboardEvent<HTMLElement>) => {
    const step = steps[inReadingOrder(event.key)];
    const things = [...event.currentTarget.querySelectorAll<HTMLElement>(selector)];
    const current = things.indexOf(event.target as HTMLElement);
    if (!step || current < 0 || isBrowsersKey(event)) return;
    event.preventDefault();
    things.at((current + step) % things.length)!.focus();
  };
