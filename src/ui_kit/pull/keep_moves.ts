/** A finger that taps isn't quite still. */
const smallestMove = 5;

/**
 * For the `ref` of what a finger drags. A browser that has the movement as well takes a tap soon after a quick drag for
 * the end of it, and nobody hears of the tap. What the style sheet leaves to the browser, so that it can scroll, stays
 * with it.
 */
export function keepMoves(dragged: HTMLElement | null): void {
  if (!dragged) return;
  let from: Touch | undefined;
  const start = ({ touches }: TouchEvent) => {
    from = touches[0];
  };
  const move = (event: TouchEvent) => {
    const [now] = event.touches;
    if (!from || !now || !event.cancelable) return;
    const [aside, along] = [Math.abs(now.clientX - from.clientX), Math.abs(now.clientY - from.clientY)];
    if (Math.max(aside, along) < smallestMove) return;
    if (aside > along || getComputedStyle(dragged).touchAction === 'none') event.preventDefault();
  };
  dragged.addEventListener('touchstart', start, { passive: true });
  dragged.addEventListener('touchmove', move, { passive: false });
}
