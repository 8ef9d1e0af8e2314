/** Shows a tooltip beside its target: above everything, and on the side where it has room. */
export function placeTip(tip: HTMLElement, target: DOMRect, preferBelow: boolean): void {
  tip.showPopover();
  const { width, height } = tip.getBoundingClientRect();
  const above = target.top - height - 6;
  const below = target.bottom + 6;
  const fitsBelow = below + height <= innerHeight - 8;
  const left = target.left + (target.width - width) / 2;
  tip.style.top = `${(preferBelow && fitsBelow) || above < 8 ? below : above}px`;
  tip.style.left = `${Math.max(8, Math.min(left, innerWidth - width - 8))}px`;
}
