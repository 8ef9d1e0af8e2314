import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { allWays, stepThrough } from '../elements/step_through.ts';

const goToNext = stepThrough('[role="radio"]', allWays);

interface ChoiceGroupProps {
  label: string;
  className?: string | undefined;
  /** For a long list: it opens at what is chosen. */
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
  return (
    <div ref={choices} className={className} role="radiogroup" aria-label={label} onKeyDown={goToNext}>
      {children}
    </div>
  );
}
