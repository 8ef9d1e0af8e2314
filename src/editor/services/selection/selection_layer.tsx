/*
 * Measures the selection and draws it as boxes over the text. Moves of the selection, edits,
 * drags, scrolling, resizing and loaded fonts all end in `update`, which waits for an animation
 * frame, measures once and puts the result into `shown`. The same measurement hands the drawn
 * caret to the selection service. Rendering takes its boxes from `shown`, but reads the drag mode
 * and the touch flag straight from the service.
 */
import { useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { Node } from '~/editor/core/node.ts';
import { isCollapsed, type Position } from '~/editor/core/selection.ts';
import { useEditorView } from '../editor_context.ts';
import { EditorCursor } from './editor_cursor.tsx';
import { Magnifier } from './magnifier.tsx';
import { selectionExtraInfo } from './selection_extra_info.ts';
import { SelectionHandle } from './selection_handle.tsx';
import css from './selection_layer.module.css';
import { measureSelection, nothingShown } from './shown_selection.ts';

const at = ({ left, top, width, height }: DOMRect) => ({ left, top, width, height });

/** Caret, selection and handles, drawn over the text. */
export function SelectionLayer() {
  const { state, geometry, selection: service, style } = useEditorView();
  const layer = useRef<HTMLDivElement>(null);
  const [shown, setShown] = useState(nothingShown);

  useEffect(() => {
    const element = layer.current!;
    let frame = 0;
    let isMoved = false;
    let last: { node: Node | null; offset: number } | null = null;
    /** Only who moves the caret wants to see it: a wide table may have been scrolled elsewhere on purpose. */
    const follow = ({ path, offset }: Position) => {
      // Before the first call `last` is null, so `last?.node` is undefined and differs even from a
      // null node: the first position is revealed too.
      const node = state.getNodeAtPath(path);
      if (node !== last?.node || offset !== last.offset) geometry.revealSideways({ path, offset });
      last = { node, offset };
    };
    // The text of an edit is on the page by the next frame: what is measured there is shown there.
    const update = () => {
      // A waiting frame has an id other than 0, so several calls before it share one measurement.
      // The id is cleared first, so a change made while measuring can ask for another frame.
      frame ||= requestAnimationFrame(() => {
        frame = 0;
        // Revealing comes before measuring, because scrolling sideways moves the boxes. During a
        // drag nothing is revealed, and the move is forgotten all the same.
        if (isMoved && state.selection && service.dragMode === 'none') follow(state.selection.end);
        isMoved = false;
        const { state: word } = service.composedWord;
        // The layer's box is read anew each time, as scrolling moves it: a caret at 300 in the
        // window, with the layer's top at -200, is drawn at 500.
        const now = measureSelection(state, geometry, word, element.getBoundingClientRect());
        service.caret.state = now.caret;
        // Renders within this frame, so that the boxes are painted together with the text they
        // were measured from.
        flushSync(() => setShown(now));
      });
    };
    // Of a long selection only what is near the screen has been measured.
    const scrolled = ({ target }: Event) => {
      const isSideways = target instanceof Element && target.matches('[data-scrolls-sideways]');
      if (state.selection && (isSideways || !isCollapsed(state.selection))) update();
    };
    const moved = () => {
      isMoved = true;
      update();
    };
    // A picture that has come in moves the text beneath it, a font all of it, and so does what stands above.
    const sizes = new ResizeObserver(update);
    // An observer also reports when it starts to watch a part that has a size, which brings the
    // first measurement.
    for (const part of element.parentElement!.querySelectorAll(
      ':scope > :is(article, [data-outside-text])',
    )) {
      sizes.observe(part);
    }
    // Scroll events of inner elements don't bubble, so only capturing lets the document hear them.
    document.addEventListener('scroll', scrolled, { capture: true, passive: true });
    document.fonts.addEventListener('loadingdone', update);
    const stops = [
      state.selectionNotifier.subscribe(moved),
      state.transactionStream.subscribe(update),
      service.dragPoint.subscribe(update),
      service.composedWord.subscribe(update),
    ];
    return () => {
      cancelAnimationFrame(frame);
      sizes.disconnect();
      document.removeEventListener('scroll', scrolled, { capture: true });
      document.fonts.removeEventListener('loadingdone', update);
      for (const stop of stops) stop();
    };
  }, [state, geometry, service]);

  const { caret, areas, rings, block, start, end, composedWord } = shown;
  const isDragged = service.dragMode !== 'none';
  // When a dragged end meets the other, the selection collapses and `caret` is set. The two
  // handles then stay mounted but hidden, and neither the caret nor its own handle is drawn.
  const isSelecting =
    service.dragMode === 'leftSelectionHandle' || service.dragMode === 'rightSelectionHandle';
  const isMarked = state.selectionExtraInfo?.[selectionExtraInfo.hideMark] !== true;
  // A caret that only follows what is typed needs none.
  const hasHandles = service.isTouched && (!caret || state.selectionUpdateReason === 'uiEvent');
  return (
    <div ref={layer} className={css.layer} aria-hidden="true">
      {block && (
        <div data-mark className={css.block} style={{ ...at(block), background: style.selectionColor }} />
      )}
      {isMarked &&
        areas.map((area) => (
          <div
            key={`${area.left} ${area.top}`}
            className={css.area}
            data-mark
            style={{ ...at(area), background: style.selectionColor }}
          />
        ))}
      {isMarked &&
        rings.map((ring) => (
          <div key={`${ring.left} ${ring.top}`} className={css.ring} data-mark="true" style={at(ring)} />
        ))}
      {composedWord.map((area) => (
        <div key={`${area.left} ${area.top}`} className={css.composed} data-mark style={at(area)} />
      ))}
      {caret && !isSelecting && <EditorCursor caret={caret} color={style.cursorColor} blinks={!isDragged} />}
      <div className={css.handles}>
        {caret && end && hasHandles && !isSelecting && <SelectionHandle type="collapsed" place={end} />}
        {(!caret || isSelecting) && hasHandles && (
          <>
            {start && <SelectionHandle type="left" place={start} isHidden={caret !== null} />}
            {end && <SelectionHandle type="right" place={end} isHidden={caret !== null} />}
          </>
        )}
      </div>
      {service.dragPoint.state && <Magnifier point={service.dragPoint.state} />}
    </div>
  );
}
