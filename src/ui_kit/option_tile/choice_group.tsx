import type { ReactNode } from 'react';
import { stepThrough } from '../elements/step_through.ts';

const goToNext = stepThrough('[role="radio"]');

/** Holds choices that exclude each other. The arrow keys lead from one to the next. */
export const ChoiceGroup = ({ label, children }: { label: string; children: ReactNode }) => (
  <div role="radiogroup" aria-label={label} onKeyDown={goToNext}>
    {children}
  </div>
);
