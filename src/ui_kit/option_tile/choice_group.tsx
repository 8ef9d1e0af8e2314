import type { KeyboardEvent, ReactNode } from 'react';

const steps: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/** Holds choices that exclude each other. The arrow keys lead from one to the next. */
export const ChoiceGroup = ({ label, children }: { label: string; children: ReactNode }) => (
  <div role="radiogroup" aria-label={label} onKeyDown={goToNext}>
    {children}
  </div>
);

function goToNext(event: KeyboardEvent<HTMLElement>): void {
  const step = steps[event.key];
  const choices = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="radio"]')];
  const current = choices.indexOf(event.target as HTMLElement);
  if (!step || current < 0) return;
  event.preventDefault();
  choices.at((current + step) % choices.length)!.focus();
}
