import { useSyncExternalStore } from 'react';

/**
 * How much of the window's lower end the soft keyboard covers. Browsers shrink only the visible part
 * of the page when it opens, not the page.
 */
function keyboardInset(): number {
  const viewport = window.visualViewport;
  // While the page is zoomed in, the visible part is small for another reason.
  if (!viewport || viewport.scale > 1.01) return 0;
  return Math.max(0, Math.round(window.innerHeight - viewport.height - viewport.offsetTop));
}

function subscribe(changed: () => void): () => void {
  const viewport = window.visualViewport;
  viewport?.addEventListener('resize', changed);
  viewport?.addEventListener('scroll', changed);
  return () => {
    viewport?.removeEventListener('resize', changed);
    viewport?.removeEventListener('scroll', changed);
  };
}

export const useKeyboardInset = (): number => useSyncExternalStore(subscribe, keyboardInset);
