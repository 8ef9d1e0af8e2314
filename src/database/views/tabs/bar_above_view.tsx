import { type ReactNode, useLayoutEffect, useRef } from 'react';
import css from './database_tab_bar.module.css';

interface BarAboveViewProps {
  readonly viewId: string;
  /** In a low window. */
  readonly scrollsAlong: boolean;
  readonly children: ReactNode;
}

/** What scrolls a view as a whole has this attribute: in a low window it begins with room for the bar. */
const scrollerBelow = '[data-below-bar]';

/**
 * The bar above a view. Where it scrolls along it lies over the view and is moved with it: so the view keeps its place
 * when a keyboard comes or the page is zoomed.
 */
export function BarAboveView({ viewId, scrollsAlong, children }: BarAboveViewProps) {
  const bar = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another view is scrolled elsewhere
  useLayoutEffect(() => {
    if (!scrollsAlong) return undefined;
    const { style, parentElement } = bar.current!;
    const frame = parentElement!;
    const follow = (scroller: Element | null) =>
      style.setProperty('--scrolled', `${scroller?.scrollTop ?? 0}px`);
    const onScroll = ({ target }: Event) => {
      if ((target as Element).matches(scrollerBelow)) follow(target as Element);
    };
    follow(frame.querySelector(scrollerBelow));
    frame.addEventListener('scroll', onScroll, { capture: true, passive: true });
    return () => frame.removeEventListener('scroll', onScroll, { capture: true });
  }, [scrollsAlong, viewId]);
  return (
    <div ref={bar} className={css.bar}>
      {children}
    </div>
  );
}
