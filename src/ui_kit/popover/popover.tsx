import {
  type CSSProperties,
  type ReactNode,
  useCallback,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { currentStack } from '../stack/current_stack.ts';
import type { Layer } from '../stack/layer.ts';
import { LayerContext, LayerPlaceContext } from '../stack/use_page.ts';
import type { Insets, Point, PopoverDirection } from './place_popover.ts';
import css from './popover.module.css';
import type { PopoverController, PopoverMutex } from './popover_controller.ts';
import { PopoverLayer } from './popover_layer.tsx';
import { closeToBarrier, registerPopover } from './popover_registry.ts';

export interface PopoverProps {
  /** What the popover stands beside. */
  children: ReactNode;
  /** Draws the popover's content, which sees the same contexts as the children. */
  popupBuilder: () => ReactNode;
  direction?: PopoverDirection;
  /** What opens it: a press on the children (the default), a mouse over them, or only the controller. */
  trigger?: 'press' | 'hover' | 'none';
  /** A press opens as the finger goes down; a tap when it goes up again, for things that also scroll. */
  clickHandler?: 'listener' | 'gestureDetector';
  controller?: PopoverController;
  mutex?: PopoverMutex;
  onClose?: () => void;
  /** Asked when the person taps outside; false keeps the popover open. */
  canClose?: () => boolean | undefined | Promise<boolean | undefined>;
  /** Closing several popovers at once stops behind this one. */
  asBarrier?: boolean;
  /** Moves the target before the popover is placed beside it. */
  offset?: Point;
  windowPadding?: Insets;
  /** Limits of the content's size, and how the surface looks. */
  surface?: CSSProperties;
  /** The popover's name for a screen reader. */
  label?: string;
}

const noInsets: Insets = { left: 0, top: 0, right: 0, bottom: 0 };

/** Shows a small surface beside its children, above everything else. */
export function Popover(props: PopoverProps) {
  const { children, popupBuilder, trigger = 'press', clickHandler = 'listener', controller } = props;
  const target = useRef<HTMLSpanElement>(null);
  const latest = useRef(props);
  useLayoutEffect(() => {
    latest.current = props;
  });
  const [open, setOpen] = useState<{ layer: Layer; slot?: HTMLElement }>();
  const layer = useRef<Layer>(undefined);

  const close = useCallback(() => {
    void layer.current?.close();
  }, []);

  const handle = useMemo(() => {
    const show = () => {
      const { direction, offset, windowPadding, surface, label, asBarrier = false } = latest.current;
      close();
      latest.current.mutex?.take(handle);
      const element: { current: HTMLElement | null } = { current: null };

      const onTapOutside = async (tap: Point) => {
        if ((await latest.current.canClose?.()) !== false) await closeToBarrier(tap);
      };
      const opened = currentStack().open({
        isPage: false,
        motion: 'fade',
        onEscape: () => void closeToBarrier(),
        draw: () => (
          <PopoverLayer
            target={() => target.current?.firstElementChild ?? target.current}
            direction={direction ?? 'bottomWithLeftAligned'}
            offset={offset ?? { x: 0, y: 0 }}
            windowPadding={windowPadding ?? noInsets}
            surface={surface}
            label={label}
            onTapOutside={onTapOutside}
            onSlot={(slot) => {
              element.current = slot;
              if (slot) setOpen({ layer: opened, slot });
            }}
          />
        ),
      });
      layer.current = opened;
      registerPopover(opened, { asBarrier, surface: () => element.current });
      void opened.result.then(() => {
        latest.current.mutex?.release(handle);
        if (layer.current === opened) layer.current = undefined;
        if (isMounted.current) latest.current.onClose?.();
      });
    };
    return { show, close };
  }, [close]);

  const isMounted = useRef(false);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
      close();
    };
  }, [close]);
  useLayoutEffect(() => controller?.bind(handle), [controller, handle]);

  useEffect(() => {
    const element = target.current;
    if (!element || trigger === 'none') return;
    // A key press on the child arrives as a click without a pointer.
    const onClick = (event: MouseEvent) => {
      if (clickHandler === 'gestureDetector' || event.detail === 0) handle.show();
    };
    const onPointerDown = (event: PointerEvent) => {
      if (clickHandler === 'listener' && event.button === 0) handle.show();
    };
    const onPointerEnter = (event: PointerEvent) => {
      if (event.pointerType === 'mouse' && !layer.current) handle.show();
    };
    if (trigger === 'hover') {
      element.addEventListener('pointerover', onPointerEnter);
      return () => element.removeEventListener('pointerover', onPointerEnter);
    }
    element.addEventListener('click', onClick);
    element.addEventListener('pointerdown', onPointerDown);
    return () => {
      element.removeEventListener('click', onClick);
      element.removeEventListener('pointerdown', onPointerDown);
    };
  }, [trigger, clickHandler, handle]);

  return (
    <>
      <span ref={target} className={css.target}>
        {children}
      </span>
      {open?.slot?.isConnected && createPortal(<Popup layer={open.layer}>{popupBuilder()}</Popup>, open.slot)}
    </>
  );
}

const openPlace = { phase: 'open', isOnTop: true } as const;

/** The content belongs to the popover's layer, though it is drawn from within the page. */
function Popup({ layer, children }: { layer: Layer; children: ReactNode }) {
  const held = useMemo(() => ({ layer, settle: () => {} }), [layer]);
  return (
    <LayerContext value={held}>
      <LayerPlaceContext value={openPlace}>{children}</LayerPlaceContext>
    </LayerContext>
  );
}
