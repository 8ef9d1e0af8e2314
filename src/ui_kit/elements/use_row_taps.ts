import { type MouseEvent, useRef } from 'react';

/** Two taps within this time are one gesture, in milliseconds. */
const doubleTap = 400;
/** And less than this many pixels apart: half of what a finger covers. */
const samePlace = 22;

interface RowTap {
  readonly row: Element | null;
  readonly timeStamp: number;
  readonly clientX: number;
  readonly clientY: number;
}

/**
 * For a list whose rows have buttons that take them away: `<ul onClickCapture={useRowTaps()}>`. The next row moves up
 * under the finger, and a hasty second tap wasn't meant for it.
 */
export function useRowTaps(): (event: MouseEvent) => void {
  const last = useRef<RowTap>(undefined);
  return (event) => {
    // Keys have no place.
    if (event.detail === 0) return;
    const { target, timeStamp, clientX, clientY } = event;
    const before = last.current;
    const isSecond =
      before?.row?.isConnected === false &&
      timeStamp - before.timeStamp < doubleTap &&
      Math.hypot(clientX - before.clientX, clientY - before.clientY) < samePlace;
    const row = isSecond ? before.row : (target as Element).closest('li');
    last.current = { row, timeStamp, clientX, clientY };
    if (isSecond) event.stopPropagation();
  };
}
