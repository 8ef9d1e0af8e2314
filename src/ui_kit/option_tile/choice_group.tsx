import { type FocusEvent, type ReactNode, useLayoutEffect, useRef } from 'react';
import { allWays, stepThrough } from '../elements/step_through.ts';

const goToNext = stepThrough('[role="radio"]', allWays);

interface ChoiceGroupProps {
  label: string;
  className?: string | undefined;
  /** For a long list: it opens at what is chosen, where the Tab key leads, too. */
  opensAtChosen?: boolean;
  children: ReactNode;
}

/** Holds choices that exclude each other. The arrow keys lead from one to the next. */
export function ChoiceGroup({ label, className, opensAtChosen = false, children }: ChoiceGroupProps) {
  const choices = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!opensAtChosen) return;
    choices.current!.querySelector('[aria-checked="true"]')?.scrollIntoView({ block: 'center' });
  }, [opensAtChosen]);
  // A search may have brought others, and left out the chosen one.
  useLayoutEffect(() => {
    if (opensAtChosen) leadTabTo(choices.current!);
  });
  const follow = ({ type, target, currentTarget }: FocusEvent<HTMLElement>) => {
    if (opensAtChosen) leadTabTo(currentTarget, type === 'focus' ? target : undefined);
  };
  return (
    <div
      ref={choices}
      className={className}
      role="radiogroup"
      aria-label={label}
      onKeyDown={goToNext}
      onFocus={follow}
      onBlur={follow}
    >
      {children}
    </div>
  );
}

/** Makes one of the choices the only stop of the Tab key: the chosen one, unless the arrow keys have led on to another. */
function leadTabTo(group: HTMLElement, stop = group.querySelector('[aria-checked="true"]')): void {
  for (const choice of group.querySelectorAll<HTMLElement>('[role="radio"]')) {
    choice.tabIndex = !stop || choice === stop ? 0 : -1;
  }
}
