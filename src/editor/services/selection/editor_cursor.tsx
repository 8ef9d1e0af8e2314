import { useLayoutEffect, useRef } from 'react';
import css from './selection_layer.module.css';

interface EditorCursorProps {
  /** From the document's top left. */
  caret: DOMRect;
  color: string;
  blinks: boolean;
}

/** The caret. It shows whenever it has just been drawn, and goes on to blink from there. */
export function EditorCursor({ caret, color, blinks }: EditorCursorProps) {
  const element = useRef<HTMLDivElement>(null);
  const blinking = useRef<Animation | null>(null);
  useLayoutEffect(() => {
    if (!blinks) return;
    const steps = [{ opacity: 1 }, { opacity: 1, offset: 0.5 }, { opacity: 0, offset: 0.5 }, { opacity: 0 }];
    blinking.current = element.current!.animate(steps, {
      duration: 1000,
      iterations: Number.POSITIVE_INFINITY,
    });
    return () => blinking.current?.cancel();
  }, [blinks]);
  useLayoutEffect(() => {
    if (blinking.current) blinking.current.currentTime = 0;
  });
  const { left, top, height } = caret;
  return (
    <div
      ref={element}
      className={css.caret}
      data-mark="caret"
      style={{
        transform: `translate(${Math.max(0, left - 1)}px, ${top}px)`,
        blockSize: height,
        background: color,
      }}
    />
  );
}
