import { type ReactNode, useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import type { Layer } from '../stack/layer.ts';
import { LayerContext, LayerPlaceContext } from '../stack/use_page.ts';
import { openPopover, type PopoverLook } from './open_popover.tsx';
import css from './popover.module.css';
import type { PopoverController, PopoverMutex } from './popover_controller.ts';

export interface PopoverProps extends PopoverLook {
  /** What the popover stands beside. */
  children: ReactNode;
  /** Draws the popover's content, which sees the same contexts as the children. */
  popupBuilder: () => ReactNode;
  /** What opens it: a press on the children (the default), a mouse over them, or only the controller. */
  trigger?: 'press' | 'hover' | 'none';
  /** A press opens as the finger goes down; a tap when it goes up again, for things that also scroll. */
  clickHandler?: 'listener' | 'gestureDetector';
  controller?: PopoverController;
  mutex?: PopoverMutex;
  onClose?: () => void;
  /** Asked when the person taps outside; false keeps the popover open. */
  canClose?: () => boolean | undefined | Promise<boolean | undefined>;
}

/** A popover that belongs to an element: it opens by a press on it, and closes when the element goes. */
export function Popover(props: PopoverProps) {
  const { children, popupBuilder, trigger = 'press', clickHandler = 'listener', controller } = props;
  const target = useRef<HTMLSpanElement>(null);
  const latest = useRef(props);
  useLayoutEffect(() => {
    latest.current = props;
  });
  const [open, setOpen] = useState<{ layer: Layer; slot: HTMLElement }>();
  const layer = useRef<Layer>(undefined);

  const close = useCallback(() => {
    void layer.current?.close();
  }, []);

  const handle = useMemo(() => {
    const show = () => {
      const { direction, offset, windowPadding, surface, label, asBarrier } = latest.current;
      close();
      latest.current.mutex?.take(handle);
      const opened = openPopover({
        target: () => target.current?.firstElementChild ?? target.current,
        ...{ direction, offset, windowPadding, surface, label, asBarrier },
        canClose: () => latest.current.canClose?.(),
        draw: () => (
          <div ref={(slot) => void (slot && setOpen({ layer: opened, slot }))} className={css.slot} />
        ),
      });
      layer.current = opened;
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
      {open?.slot.isConnected && createPortal(<Popup layer={open.layer}>{popupBuilder()}</Popup>, open.slot)}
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
