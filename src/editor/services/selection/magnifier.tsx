import { useLayoutEffect, useRef } from 'react';
import { useEditorView } from '../editor_context.ts';
import type { Point } from '../geometry/editor_geometry.ts';
import css from './magnifier.module.css';

const scale = 1.25;
/** Between the lens and the line that it shows. */
const gap = 22;

/**
 * Shows larger what the finger covers while it drags a handle. Browsers have no magnifier: it draws
 * copies of the blocks around the point, and of the caret and selection beside it.
 */
export function Magnifier({ point }: { point: Point }) {
  const { style, geometry } = useEditorView();
  const { width, height } = style.magnifierSize;
  const lens = useRef<HTMLDivElement>(null);
  const picture = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const layer = lens.current!.parentElement!;
    const origin = layer.getBoundingClientRect();
    const blocks = geometry.framesNear(point.y, height / 2 / scale).map((frame) => {
      const box = frame.getBoundingClientRect();
      const place = document.createElement('div');
      place.style.cssText = `left: ${box.left - origin.left}px; top: ${box.top - origin.top}px; width: ${box.width}px`;
      place.append(frame.cloneNode(true));
      return place;
    });
    const marks = [...layer.children].filter((mark) => 'mark' in (mark as HTMLElement).dataset);
    picture.current!.replaceChildren(...blocks, ...marks.map((mark) => mark.cloneNode(true)));

    const x = point.x - origin.left;
    const y = point.y - origin.top;
    const shift = `${width / 2 - x * scale}px, ${height / 2 - y * scale}px`;
    picture.current!.style.transform = `translate(${shift}) scale(${scale})`;
    const left = Math.min(Math.max(point.x - width / 2, 0), window.innerWidth - width);
    lens.current!.style.translate = `${left}px ${Math.max(point.y - height - gap, 0)}px`;
  });

  return (
    <div ref={lens} className={css.magnifier} style={{ width, height }}>
      <div ref={picture} className={css.picture} style={style.text} />
    </div>
  );
}
