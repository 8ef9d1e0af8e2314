import { scrollerOf } from './beginning.ts';

const scrollKeys = /^( |Page(Up|Down)|Home|End|Arrow(Up|Down))$/;

/**
 * Keys only scroll what has the focus in it, but a page or sheet opens with the focus on its outermost element. So the
 * first of these keys moves the focus to what scrolls there, and the browser does the rest. Returns what ends it.
 */
export function followScrollKeys(): () => void {
  const pressed = ({ key, target, defaultPrevented }: KeyboardEvent) => {
    if (defaultPrevented || !scrollKeys.test(key) || !(target instanceof HTMLElement)) return;
    // A text may just have taken the focus, to handle this key.
    if (document.activeElement !== target) return;
    const isAround = target.matches('[data-layer], [role="dialog"]');
    const opened = isAround ? target : document.querySelector<HTMLElement>('[data-layer]:not([inert])');
    const scroller = (isAround || target === document.body) && opened && scrollerOf(opened);
    if (!scroller) return;
    if (!scroller.hasAttribute('tabindex')) scroller.tabIndex = -1;
    scroller.style.outline = 'none';
    scroller.focus({ preventScroll: true });
  };
  window.addEventListener('keydown', pressed);
  return () => window.removeEventListener('keydown', pressed);
}
