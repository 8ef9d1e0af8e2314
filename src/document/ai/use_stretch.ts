import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { Node } from '~/editor/core/node.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';

/** In pixels from the top of what scrolls. */
export interface Stretch {
  readonly top: number;
  readonly bottom: number;
}

/**
 * Where the blocks stand from the first to the last, for an element that lies over the text. It follows whatever
 * moves them. Undefined until they were measured.
 */
export function useStretch(
  overlay: RefObject<HTMLElement | null>,
  read: () => readonly Node[],
): Stretch | undefined {
  const { state, geometry } = useEditorView();
  const [stretch, setStretch] = useState<Stretch>();
  const latest = useRef(read);
  useLayoutEffect(() => {
    latest.current = read;
  });
  useEffect(() => {
    const content = overlay.current!.offsetParent!;
    let frame = 0;
    const update = () => {
      frame ||= requestAnimationFrame(() => {
        frame = 0;
        const blocks = latest.current();
        const [first, last] = [blocks[0], blocks.at(-1)].map((block) => block && geometry.frameRect(block));
        if (!first || !last) return;
        const origin = content.getBoundingClientRect().top;
        const next = { top: first.top - origin, bottom: last.bottom - origin };
        setStretch((before) => (before?.top === next.top && before.bottom === next.bottom ? before : next));
      });
    };
    update();
    // A picture that has come in moves the text beneath it, and so does what stands above.
    const sizes = new ResizeObserver(update);
    for (const part of content.querySelectorAll(':scope > :is(article, [data-outside-text])')) {
      sizes.observe(part);
    }
    const stop = state.transactionStream.subscribe(update);
    return () => {
      cancelAnimationFrame(frame);
      sizes.disconnect();
      stop();
    };
  }, [overlay, state, geometry]);
  return stretch;
}
