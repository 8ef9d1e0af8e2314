import { currentStack, hasStack } from './current_stack.ts';

/**
 * For what opens beside a place, but has to be loaded first. Tells then whether the place can still be pressed: its page
 * may have closed meanwhile, or lie beneath another one.
 */
export function watchReach(place: Element): () => boolean {
  const id = place.closest('[data-layer]')?.getAttribute('data-layer');
  const isInReach = () => hasStack() && currentStack().inReach.some((layer) => layer.id === id);
  const wasInReach = isInReach();
  return () => !wasInReach || isInReach();
}
