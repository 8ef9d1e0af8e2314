import type { CSSProperties, ReactNode } from 'react';
import { currentStack } from '../stack/current_stack.ts';
import type { Layer } from '../stack/layer.ts';
import type { Insets, Point, PopoverDirection } from './place_popover.ts';
import { PopoverLayer } from './popover_layer.tsx';
import { closeToBarrier, registerPopover } from './popover_registry.ts';

/** An element, a stretch of text, or whatever else has a place on the screen. */
export type PopoverTarget = Pick<Element, 'getBoundingClientRect'>;

/** Where a popover stands and how it looks. */
export interface PopoverLook {
  /** 'bottomWithLeftAligned' when left out. Left and right change places where one reads from the right. */
  readonly direction?: PopoverDirection | undefined;
  /** Moves the target before the popover is placed beside it. */
  readonly offset?: Point | undefined;
  /** How far it keeps from the window's edges: by default 8 on all sides. */
  readonly windowPadding?: Insets | undefined;
  /** Limits of the content's size, and how the surface looks. */
  readonly surface?: CSSProperties | undefined;
  /** The popover's name for a screen reader. */
  readonly label?: string | undefined;
  /** Closing several popovers at once stops behind this one. */
  readonly asBarrier?: boolean | undefined;
}

interface PopoverOptions extends PopoverLook {
  /** What the popover stands beside. A function is asked anew each time that the popover is placed. */
  readonly target: PopoverTarget | (() => PopoverTarget | null);
  readonly draw: () => ReactNode;
  /** A tap outside that closes the popover also counts for what lies there, if it is one of these. */
  readonly passesTapsTo?: string | undefined;
  /** Asked when the person taps outside; false keeps the popover open. */
  readonly canClose?: (() => boolean | undefined | Promise<boolean | undefined>) | undefined;
  /** Leaves the page beneath in use. A press there calls this, to close the popover, and then reaches the page. */
  readonly onPressBeneath?: (() => void) | undefined;
  readonly onClose?: (() => void) | undefined;
}

/** Opens a small surface beside something, above everything else. The layer's `result` ends when it closes. */
export function openPopover({
  target,
  draw,
  passesTapsTo,
  canClose,
  onPressBeneath,
  onClose,
  asBarrier = false,
  ...look
}: PopoverOptions): Layer {
  const surface: { current: HTMLDivElement | null } = { current: null };
  const onTapOutside = async (tap: Point) => {
    if ((await canClose?.()) === false) return;
    await closeToBarrier(tap);
    if (passesTapsTo) clickAt(tap, passesTapsTo);
  };
  const targetNow = typeof target === 'function' ? target : () => target;
  const layer = currentStack().open({
    isPage: false,
    motion: 'fade',
    onEscape: () => void closeToBarrier(),
    onPressBeneath,
    draw: () => (
      <PopoverLayer
        {...look}
        target={targetNow}
        surfaceRef={surface}
        onTapOutside={onTapOutside}
        onPressBeneath={onPressBeneath}
      >
        {draw()}
      </PopoverLayer>
    ),
  });
  registerPopover(layer, { asBarrier, surface: () => surface.current });
  if (onClose) void layer.result.then(onClose);
  return layer;
}

/** What has closed may still be fading over the place. */
function clickAt({ x, y }: Point, selector: string): void {
  const [wanted] = document
    .elementsFromPoint(x, y)
    .flatMap((element) => element.closest<HTMLElement>(selector) ?? []);
  // As under a mouse: what is typed from now on isn't meant for the place that was left.
  wanted?.focus({ preventScroll: true });
  wanted?.click();
}
