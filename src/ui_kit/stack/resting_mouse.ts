/**
 * Lets elements know that they have come under a resting mouse, as a page's rows do in the place of the ring that
 * turned there. React tells "enter" and "leave" by the "pointerout" alone, and Chrome sends none from what is gone.
 */
export function followRestingMouse(): () => void {
  let left: EventTarget | null = null;
  const out = ({ target }: PointerEvent) => {
    left = target;
  };
  const over = ({ target, relatedTarget: from, pointerType, pointerId, buttons }: PointerEvent) => {
    if (from && from !== left && pointerType === 'mouse') {
      const missed = { relatedTarget: target, pointerType, pointerId, buttons, bubbles: true };
      from.dispatchEvent(new PointerEvent('pointerout', missed));
    }
    left = null;
  };
  document.addEventListener('pointerout', out, { capture: true });
  document.addEventListener('pointerover', over, { capture: true });
  return () => {
    document.removeEventListener('pointerout', out, { capture: true });
    document.removeEventListener('pointerover', over, { capture: true });
  };
}
