import { type RefObject, useContext, useLayoutEffect } from 'react';
import { LayerContext, LayerPlaceContext } from './use_page.ts';

/**
 * Tells the stack when the element's own animations for the layer's phase are over: then what lies
 * beneath can be hidden, or the layer removed. Without any animation that is at once.
 */
export function useMotion(element: RefObject<HTMLElement | null>): void {
  const held = useContext(LayerContext);
  const { phase } = useContext(LayerPlaceContext);
  useLayoutEffect(() => {
    if (!held || !element.current || (phase !== 'opening' && phase !== 'closing')) return;
    let isCurrent = true;
    const animations = element.current.getAnimations();
    const settle = () => isCurrent && held.settle();
    if (animations.length === 0) settle();
    else void Promise.allSettled(animations.map((animation) => animation.finished)).then(settle);
    return () => {
      isCurrent = false;
    };
  }, [held, phase, element]);
}
