import { focusedElement } from '~/platform/call_keyboard.ts';
import { isInOpenText } from '../elements/open_text.ts';
import { currentStack, hasStack } from './current_stack.ts';

/**
 * For what opens beside a place, but has to be loaded first. Tells then whether the place can still be pressed: its page
 * may have closed meanwhile, or lie beneath another one. Nor does anybody wait for it who writes elsewhere by now: it
 * would take the rest of the word.
 */
export function watchReach(place: Element): () => boolean {
  const id = place.closest('[data-layer]')?.getAttribute('data-layer');
  const isInReach = () => hasStack() && currentStack().inReach.some((layer) => layer.id === id);
  const wasInReach = isInReach();
  const focusBefore = focusedElement();
  const isWritingElsewhere = () => {
    const target = focusedElement();
    return target !== null && target !== focusBefore && isInOpenText({ target });
  };
  return () => !isWritingElsewhere() && (!wasInReach || isInReach());
}
