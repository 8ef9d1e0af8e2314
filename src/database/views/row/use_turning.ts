import { type RefObject, useEffect, useEffectEvent } from 'react';
import { flushSync } from 'react-dom';
import { animate } from '~/platform/animate.ts';
import { followPull } from '~/ui_kit/pull/follow_pull.ts';

/** To the row before, or to the one behind. */
export type Turn = -1 | 1;

/** A page that moves this many pixels a millisecond turns, however little it has moved. */
const quick = 0.3;
/** Beyond the ends of the list a finger moves the page less than itself. */
const stiffness = 3;

interface Turning {
  readonly canTurn: (by: Turn) => boolean;
  /** Shows the neighbour, which then stands in the middle. */
  readonly onTurned: (by: Turn) => void;
}

/** Lets a finger pull the neighbours of the page on screen in. The answer turns to one of them by itself. */
export function useTurning(
  pages: RefObject<HTMLElement | null>,
  { canTurn, onTurned }: Turning,
): (by: Turn) => void {
  /** Brings a page into the middle from where it is now. */
  const settle = (place: Turn | 0) => {
    const element = pages.current!;
    const from = leftOf(element, place);
    if (place !== 0) {
      // Words that are being written are stored now.
      if (element.contains(document.activeElement)) (document.activeElement as HTMLElement).blur();
      flushSync(() => onTurned(place));
    }
    stop(element);
    element.style.translate = '';
    glide(element, from - leftOf(element, 0));
  };

  const begin = useEffectEvent((): number => {
    const element = pages.current!;
    const moving = leftOf(element, 0);
    stop(element);
    element.style.translate = '';
    return moving - leftOf(element, 0);
  });
  const pull = useEffectEvent((moved: number) => {
    const element = pages.current!;
    const isFree = canTurn(turnOf(element, moved));
    element.style.translate = `${isFree ? moved : moved / stiffness}px`;
  });
  const end = useEffectEvent((moved: number, speed: number) => {
    const element = pages.current!;
    const by = turnOf(element, moved);
    const isThrown = Math.abs(speed) > quick;
    const turns = isThrown ? speed * moved > 0 : Math.abs(moved) > element.offsetWidth / 2;
    settle(turns && canTurn(by) ? by : 0);
  });

  useEffect(() => {
    let start = 0;
    let moved = 0;
    return followPull(pages.current!, {
      canBegin: ({ pointerType }) => pointerType !== 'mouse',
      isPull: ({ x, y }, pressed) => Math.abs(x) > Math.abs(y) && !keepsPulls(pressed),
      onBegin: () => {
        start = begin();
        moved = start;
      },
      onPull: ({ x }) => {
        moved = start + x;
        pull(moved);
      },
      onEnd: ({ x }) => end(moved, x),
    });
  }, [pages]);

  return (by) => canTurn(by) && settle(by);
}

const leftOf = (pages: HTMLElement, place: Turn | 0): number =>
  pages.querySelector(`:scope > [data-place="${place}"]`)!.getBoundingClientRect().left;

/** What is pulled in when the page is moved to the right, or with less than 0 to the left. */
const turnOf = (pages: HTMLElement, moved: number): Turn =>
  moved > 0 === (getComputedStyle(pages).direction === 'ltr') ? -1 : 1;

function stop(pages: HTMLElement): void {
  for (const animation of pages.getAnimations()) animation.cancel();
}

function glide(pages: HTMLElement, from: number): void {
  if (from === 0 || matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  animate(pages, [{ translate: `${from}px` }, { translate: '0px' }], {
    duration: 280,
    easing: 'cubic-bezier(0.2, 0, 0, 1)',
  });
}

/** Some things in the notes are dragged or turned themselves, and what is wider than the page scrolls by itself. */
function keepsPulls(pressed: Element): boolean {
  if (pressed.closest('[data-handle], [data-own-swipes], [type="range"]')) return true;
  for (let at: Element | null = pressed; at && !at.matches('[data-place]'); at = at.parentElement) {
    if (at.scrollWidth > at.clientWidth && /auto|scroll/.test(getComputedStyle(at).overflowX)) return true;
  }
  return false;
}
