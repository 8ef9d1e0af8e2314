import { useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { StyledText } from '../elements/styled_text.tsx';
import { TapArea } from '../elements/tap_area.tsx';
import { keepMoves } from '../pull/keep_moves.ts';
import { useKeyboardInset } from '../sheet/keyboard_inset.ts';
import { t } from '../translations/index.ts';
import css from './message_bar.module.css';
import { currentMessage, dismissMessage, type Message, subscribeToMessages } from './messages.ts';

/** The place where messages show. It stands above all else and is always there, so that a screen reader hears them. */
export function MessageBar() {
  const message = useSyncExternalStore(subscribeToMessages, currentMessage);
  const keyboard = useKeyboardInset();
  return (
    <div
      className={css.place}
      style={{ insetBlockEnd: keyboard }}
      data-place={message?.place ?? 'bottom'}
      role="status"
      aria-live="polite"
    >
      {message && <Bar key={message.text} message={message} />}
    </div>
  );
}

const swipe = 24;

/** In milliseconds: as long as it takes to notice and read it, also for who reads slowly. */
const readingTime = ({ length }: string) => Math.max(4000, 2000 + 80 * length);

export function Bar({ message }: { message: Message }) {
  const bar = useRef<HTMLDivElement>(null);
  /** Under a finger or a mouse it stays, and then for what was left of its time. */
  const [isHeld, setHeld] = useState(false);
  const time = useMemo(
    () => ({ left: Math.max(message.duration ?? 0, readingTime(message.text)) }),
    [message],
  );
  useEffect(() => {
    if (isHeld) return;
    const begun = performance.now();
    const timer = setTimeout(() => dismissMessage(message), time.left);
    return () => {
      clearTimeout(timer);
      time.left -= performance.now() - begun;
    };
  }, [message, time, isHeld]);

  useEffect(() => {
    const element = bar.current!;
    keepMoves(element);
    // Off the screen by the nearer edge.
    const way = message.place === 'top' ? -1 : 1;
    let start: number | undefined;
    const onDown = (event: PointerEvent) => {
      start = event.clientY;
    };
    const onMove = (event: PointerEvent) => {
      if (start === undefined) return;
      const moved = Math.max(0, way * (event.clientY - start));
      element.style.translate = `0 ${way * moved}px`;
      if (moved > swipe) dismissMessage(message);
    };
    const onEnd = () => {
      start = undefined;
      element.style.translate = '';
    };
    element.addEventListener('pointerdown', onDown);
    element.addEventListener('pointermove', onMove);
    element.addEventListener('pointerup', onEnd);
    element.addEventListener('pointercancel', onEnd);
    // At the end of a tap, so that the tap doesn't reach what lies beneath.
    const onTap = () => dismissMessage(message);
    element.addEventListener('click', onTap);
    // Leaves the focus in the text field, and a phone's keyboard open.
    const keepFocus = (event: MouseEvent) => event.preventDefault();
    element.addEventListener('mousedown', keepFocus);
    return () => {
      element.removeEventListener('pointerdown', onDown);
      element.removeEventListener('pointermove', onMove);
      element.removeEventListener('pointerup', onEnd);
      element.removeEventListener('pointercancel', onEnd);
      element.removeEventListener('click', onTap);
      element.removeEventListener('mousedown', keepFocus);
    };
  }, [message]);

  // Enlarged twice, a page has room for a few words in a line.
  const lines = (message.lines ?? 2) * (window.innerWidth < 300 ? 3 : 1);
  return (
    <div
      ref={bar}
      data-surface
      className={css.bar}
      style={{ background: message.color }}
      onPointerEnter={() => setHeld(true)}
      onPointerLeave={() => setHeld(false)}
    >
      <StyledText className={css.text} lineHeight={20} overflow="clip" maxLines={lines}>
        {message.text}
      </StyledText>
      {message.showCancel && (
        <TapArea onTap={() => dismissMessage(message)}>
          <StyledText fontWeight={600}>{t('button.cancel')}</StyledText>
        </TapArea>
      )}
    </div>
  );
}
