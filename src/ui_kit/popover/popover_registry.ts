import { currentStack } from '../stack/current_stack.ts';
import type { Layer } from '../stack/layer.ts';
import type { Point } from './place_popover.ts';

interface OpenPopover {
  /** Closing several at once stops behind this one. */
  readonly asBarrier: boolean;
  readonly surface: () => Element | null;
}

const registry = new WeakMap<Layer, OpenPopover>();

export const registerPopover = (layer: Layer, popover: OpenPopover): void => {
  registry.set(layer, popover);
};

/**
 * Closes the popovers on top, the newest first, back to and including the newest barrier. A tap beside all
 * of them closes all. One inside a popover keeps that one open and those beneath it, and does there what it
 * would have done alone.
 */
export async function closeToBarrier(tap?: Point): Promise<void> {
  const stack = currentStack();
  for (let top = stack.top; top; top = stack.top) {
    const popover = registry.get(top);
    if (!popover) return;
    if (tap && isWithin(tap, popover.surface())) return passOn(tap, popover.surface()!);
    if (!(await top.close()) || (popover.asBarrier && !tap)) return;
  }
}

/** What has just closed may still be fading over the place. */
function passOn({ x, y }: Point, surface: Element): void {
  const tapped = document.elementsFromPoint(x, y).find((element) => surface.contains(element));
  const target = tapped?.closest<HTMLElement>('button, input, textarea, a, label');
  if (!target || !surface.contains(target)) return;
  target.focus();
  target.click();
}

function isWithin({ x, y }: Point, element: Element | null): boolean {
  const box = element?.getBoundingClientRect();
  return box !== undefined && x >= box.left && x <= box.right && y >= box.top && y <= box.bottom;
}
