import { currentStack } from '../stack/current_stack.ts';
import type { Layer } from '../stack/layer.ts';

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
 * Closes the popovers on top, the newest first, back to and including the newest barrier. A tap inside
 * one of them keeps that one open, and those beneath it.
 */
export async function closeToBarrier(tap?: { x: number; y: number }): Promise<void> {
  const stack = currentStack();
  for (let top = stack.top; top; top = stack.top) {
    const popover = registry.get(top);
    if (!popover || (tap && isWithin(tap, popover.surface()))) return;
    if (!(await top.close()) || popover.asBarrier) return;
  }
}

function isWithin({ x, y }: { x: number; y: number }, element: Element | null): boolean {
  const box = element?.getBoundingClientRect();
  return box !== undefined && x >= box.left && x <= box.right && y >= box.top && y <= box.bottom;
}
