import { type CSSProperties, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import type { Node } from '~/editor/core/node.ts';
import css from './drawn_section.module.css';
import type { PageDrawing } from './page_drawing.ts';

interface DrawnSectionProps {
  drawing: PageDrawing;
  blocks: readonly Node[];
  /** Whether it is drawn in the same moment that it appears. */
  atOnce: boolean;
  /** Good enough for the scroll bar. Once it has been laid out, the browser remembers its height. */
  guessedHeight: number;
  style?: CSSProperties;
  role?: 'rowgroup';
  draw: () => ReactNode;
}

/** A stretch of a long block. It is a mere gap until it comes near the screen, or there is time to draw it. */
export function DrawnSection({
  drawing,
  blocks,
  atOnce,
  guessedHeight,
  style,
  role,
  draw,
}: DrawnSectionProps) {
  const place = useRef<HTMLDivElement>(null);
  const [isDrawn, setDrawn] = useState(atOnce);
  useLayoutEffect(() => drawing.watch(place.current!), [drawing]);
  useLayoutEffect(() => drawing.addSection(place.current!, blocks), [drawing, blocks]);
  useLayoutEffect(() => {
    if (!isDrawn) return drawing.await(place.current!, () => setDrawn(true));
  }, [drawing, isDrawn]);
  return (
    <div
      ref={place}
      role={role}
      className={css.skippable}
      style={{
        ...style,
        containIntrinsicBlockSize: `auto ${guessedHeight}px`,
        minBlockSize: isDrawn ? undefined : guessedHeight,
      }}
    >
      {isDrawn && draw()}
    </div>
  );
}
