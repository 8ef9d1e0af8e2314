import { type RefObject, useLayoutEffect } from 'react';

/**
 * Where the screen has no room for all that a sheet holds, the last row in sight is cut in half: so one sees that more
 * follow. The sheet keeps this height while rows come and go.
 */
export function useHalfRow(content: RefObject<HTMLElement | null>, isAsked: boolean): void {
  useLayoutEffect(() => {
    if (!isAsked) return;
    const cut = () => {
      const element = content.current!;
      element.style.maxBlockSize = '';
      const { clientHeight: room, scrollHeight, scrollTop } = element;
      if (scrollHeight <= room) return;
      const start = element.getBoundingClientRect().top - scrollTop;
      const middles = [...element.querySelectorAll('button')].map((row) => {
        const { top, bottom } = row.getBoundingClientRect();
        return (top + bottom) / 2 - start;
      });
      element.style.maxBlockSize = `${Math.max(0, ...middles.filter((middle) => middle <= room))}px`;
    };
    cut();
    window.addEventListener('resize', cut);
    return () => window.removeEventListener('resize', cut);
  }, [content, isAsked]);
}
