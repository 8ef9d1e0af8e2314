import { type ReactNode, useEffect, useRef } from 'react';
import { stepThrough } from '../elements/step_through.ts';

const goToNext = stepThrough('button');

/** Holds the rows of a menu that does something at once. The arrow keys begin on the first one. */
export function MenuActions({ children }: { children: ReactNode }) {
  const list = useRef<HTMLDivElement>(null);
  useEffect(() => list.current!.querySelector('button')?.focus({ preventScroll: true }), []);
  return (
    <div ref={list} role="toolbar" aria-orientation="vertical" onKeyDown={goToNext}>
      {children}
    </div>
  );
}
