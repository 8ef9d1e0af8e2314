/** The bits that stand for the left, the middle and the right button. */
const bits = [1, 4, 2];

/** The button that went down last, as long as one is held. */
let held: number | null = null;

/**
 * WebKit doesn't notice that the second button is let go over the browser's menu. It takes the next press for a further
 * button of the same gesture, which is told as a movement: here all get to hear of the press.
 */
function moved(event: PointerEvent): void {
  const { button, buttons, target } = event;
  if (buttons === 0) held = null;
  else if (buttons === bits[button] && button !== held) {
    target?.dispatchEvent(new PointerEvent('pointerdown', event));
  }
}

addEventListener('pointerdown', ({ button }) => (held = button), { capture: true });
addEventListener('pointermove', moved, { capture: true });

export {};
