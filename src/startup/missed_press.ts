/** The bits that stand for the left, the middle and the right button. */
const bits = [1, 4, 2];

/** The button that went down last, as long as one is held. */
let held: number | null = null;

/**
 * WebKit misses the release of the right button over the browser's own menu. It then takes the next press for a further
 * button of the same gesture, and reports a `pointermove`. This sends the missing `pointerdown`.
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
