import { useLayoutEffect, useRef } from 'react';
import css from './selection_layer.module.css';

const blinkTime = 500;

interface EditorCursorProps {
  /** From the document's top left. */
  caret: DOMRect;
  color: string;
  blinks: boolean;
}

/** The caret. It shows whenever it has just been drawn, and goes on to blink from there. */
export function EditorCursor({ caret, color, blinks }: EditorCursorProps) {
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const { style } = element.current!;
    if (style.opacity) style.opacity = '';
    if (!blinks) return;
    const timer = setInterval(() => {
      style.opacity = style.opacity ? '' : '0';
    }, blinkTime);
    return () => clearInterval(timer);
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
