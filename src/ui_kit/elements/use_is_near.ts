import { type RefObject, useEffect, useState } from 'react';

/** About a screen: who scrolls finds there what was loaded meanwhile. */
const near = '800px';

/** Whether the element has come near the screen: time to load what it shows. It stays true from then on. */
export function useIsNear(place: RefObject<HTMLElement | null>, margin = near): boolean {
  const [isNear, setNear] = useState(false);
  useEffect(() => {
    const watch = new IntersectionObserver(
      (changes) => {
        // On a busy phone several come at once.
        if (!changes.some(({ isIntersecting }) => isIntersecting)) return;
        watch.disconnect();
        setNear(true);
      },
      // Both margins: what scrolls inside the page has an edge of its own.
      { rootMargin: margin, scrollMargin: margin },
    );
    watch.observe(place.current!);
    return () => watch.disconnect();
  }, [place, margin]);
  return isNear;
}
