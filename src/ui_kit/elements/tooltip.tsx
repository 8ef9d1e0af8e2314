import { type PointerEvent, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { placeTip } from './place_tip.ts';
import css from './tooltip.module.css';

interface TooltipWrapperProps {
  message?: string | undefined;
  richMessage?: ReactNode;
  preferBelow?: boolean;
  /** How long the mouse rests on the child before the tooltip shows. */
  waitDuration?: number;
  children: ReactNode;
}

/** Tells a mouse that rests on the child what it does. Fingers and screen readers have the child's own name. */
export function TooltipWrapper({
  message,
  richMessage,
  preferBelow = true,
  waitDuration = 300,
  children,
}: TooltipWrapperProps) {
  const [target, setTarget] = useState<DOMRect | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const content = richMessage ?? message;

  const hide = () => {
    clearTimeout(timer.current);
    setTarget(null);
  };
  useEffect(() => () => clearTimeout(timer.current), []);

  const show = (event: PointerEvent<HTMLElement>) => {
    // A mouse that drags something rests on nothing.
    if (event.pointerType !== 'mouse' || event.buttons || !content) return;
    const child = event.currentTarget.firstElementChild;
    clearTimeout(timer.current);
    timer.current = setTimeout(() => child && setTarget(child.getBoundingClientRect()), waitDuration);
  };

  return (
    <span className={css.host} data-tooltip onPointerEnter={show} onPointerLeave={hide} onPointerDown={hide}>
      {children}
      {target && content && (
        <Tip target={target} preferBelow={preferBelow}>
          {content}
        </Tip>
      )}
    </span>
  );
}

function Tip({
  target,
  preferBelow,
  children,
}: {
  target: DOMRect;
  preferBelow: boolean;
  children: ReactNode;
}) {
  const tip = useRef<HTMLSpanElement>(null);

  useLayoutEffect(() => {
    placeTip(tip.current!, target, preferBelow);
  }, [target, preferBelow]);

  return (
    <span ref={tip} popover="manual" className={css.tip} aria-hidden>
      {children}
    </span>
  );
}
