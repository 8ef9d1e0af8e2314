import {
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent,
  type RefObject,
  useLayoutEffect,
  useRef,
} from 'react';
import { useStore } from '~/base/react.ts';
import type { Node } from '~/editor/core/node.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { followPointer } from '~/editor/services/selection/follow_pointer.ts';
import { keepMoves } from '~/ui_kit/pull/keep_moves.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { keepTextsPlace, makeRoom } from '../../toolbar/open_text_sheet.tsx';
import { openWidthSheet } from '../../toolbar/width_sheet.tsx';
import { writingPlaceIn } from '../writing_place.ts';
import css from './width_handles.module.css';

interface WidthHandlesProps {
  block: Node;
  /** Whose width they change, within the element around it. */
  frame: RefObject<HTMLElement | null>;
  /** Undefined where it is as wide as the element around it. */
  width: number | undefined;
  /** It then grows to both sides, so that its edge stays under the finger. */
  isCentered: boolean;
  /** While a finger drags. Undefined when it wanted to scroll, and the width is what it was. */
  onChanging: (width: number | undefined) => void;
  /** The finger has let go. */
  onChanged: (width: number) => void;
}

const narrowest = 30;
/** As wide as the app is on a phone. Where there is more room, a picture may be wider. */
const widest = 480;
/** With an arrow key. */
const step = 10;

/**
 * Two handles beside a block's edges. They show while somebody writes on the page, or has come there by keyboard. A tap
 * on one opens what does the same for whoever can't hold and drag.
 */
export function WidthHandles({ block, frame, width, isCentered, onChanging, onChanged }: WidthHandlesProps) {
  const { state } = useEditorView();
  const isWriting = useStore(writingPlaceIn(state), (place) => place.isWriting);
  const place = useRef<HTMLDivElement>(null);
  const within = (wanted: number) =>
    Math.round(Math.max(narrowest, Math.min(wanted, frame.current!.parentElement!.clientWidth)));

  /** The sheet stays open while each change draws the picture anew. */
  const latest = useRef(onChanged);
  useLayoutEffect(() => {
    latest.current = onChanged;
  });
  const choose = async () => {
    const goBack = keepTextsPlace(state);
    const comeBack = makeRoom(state, { block });
    await openWidthSheet({
      name: t('document.plugins.image.width'),
      width: frame.current!.clientWidth,
      widen: (by) => {
        const wanted = within(frame.current!.clientWidth + by);
        latest.current(wanted);
        return wanted;
      },
    });
    comeBack();
    goBack();
  };

  /** The text keeps the focus, and the phone its keyboard. */
  const leaveFocus = (event: MouseEvent) => event.preventDefault();
  const drag = (event: PointerEvent, side: 1 | -1) => {
    const { clientWidth } = frame.current!;
    const { clientX } = event;
    let wanted: number | undefined;
    followPointer(event.nativeEvent, place.current!, {
      moved: ({ x }) => {
        wanted = within(clientWidth + (x - clientX) * side * (isCentered ? 2 : 1));
        onChanging(wanted);
      },
      ended: (isTaken) => {
        if (isTaken) onChanging(undefined);
        else if (wanted !== undefined && Math.abs(wanted - clientWidth) >= 3) onChanged(wanted);
        else {
          onChanging(undefined);
          void choose();
        }
      },
      scrollAtEdge: () => false,
    });
  };
  const press = (event: KeyboardEvent) => {
    const change = { ArrowRight: step, ArrowUp: step, ArrowLeft: -step, ArrowDown: -step }[event.key];
    if (!change) return;
    event.preventDefault();
    onChanged(within(frame.current!.clientWidth + change));
  };
  return (
    <div ref={place} className={css.handles} data-shown={isWriting} data-own-taps>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the other one answers keys for both */}
      <div
        ref={keepMoves}
        className={css.left}
        onMouseDown={leaveFocus}
        onPointerDown={(event) => drag(event, -1)}
      />
      <div
        ref={keepMoves}
        className={css.right}
        role="slider"
        tabIndex={0}
        aria-label={t('document.plugins.image.width')}
        aria-valuemin={narrowest}
        aria-valuemax={Math.max(width ?? widest, widest)}
        aria-valuenow={width ?? widest}
        onKeyDown={press}
        // A screen reader's tap has no pointer.
        onClick={({ detail }) => detail === 0 && void choose()}
        onMouseDown={leaveFocus}
        onPointerDown={(event) => drag(event, 1)}
      />
    </div>
  );
}
