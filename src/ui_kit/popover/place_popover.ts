export type PopoverDirection =
  | 'topLeft'
  | 'topRight'
  | 'bottomLeft'
  | 'bottomRight'
  | 'center'
  | 'topWithLeftAligned'
  | 'topWithCenterAligned'
  | 'topWithRightAligned'
  | 'rightWithTopAligned'
  | 'rightWithCenterAligned'
  | 'rightWithBottomAligned'
  | 'bottomWithLeftAligned'
  | 'bottomWithCenterAligned'
  | 'bottomWithRightAligned'
  | 'leftWithTopAligned'
  | 'leftWithCenterAligned'
  | 'leftWithBottomAligned';

export interface Point {
  readonly x: number;
  readonly y: number;
}
interface Size {
  readonly width: number;
  readonly height: number;
}
export interface Insets {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/** Along one axis: before the target, at its start, centred on it, at its end, behind it, or from its middle on. */
type Anchor = 'before' | 'start' | 'middle' | 'end' | 'after' | 'fromMiddle';

const anchors: Record<PopoverDirection, readonly [across: Anchor, down: Anchor]> = {
  topLeft: ['before', 'before'],
  topRight: ['after', 'before'],
  bottomLeft: ['before', 'after'],
  bottomRight: ['after', 'after'],
  center: ['fromMiddle', 'fromMiddle'],
  topWithLeftAligned: ['start', 'before'],
  topWithCenterAligned: ['middle', 'before'],
  topWithRightAligned: ['end', 'before'],
  rightWithTopAligned: ['after', 'start'],
  rightWithCenterAligned: ['after', 'middle'],
  rightWithBottomAligned: ['after', 'end'],
  bottomWithLeftAligned: ['start', 'after'],
  bottomWithCenterAligned: ['middle', 'after'],
  bottomWithRightAligned: ['end', 'after'],
  leftWithTopAligned: ['before', 'start'],
  leftWithCenterAligned: ['before', 'middle'],
  leftWithBottomAligned: ['before', 'end'],
};

function along(anchor: Anchor, start: number, length: number, popup: number): number {
  switch (anchor) {
    case 'before':
      return start - popup;
    case 'start':
      return start;
    case 'middle':
      return start + (length - popup) / 2;
    case 'end':
      return start + length - popup;
    case 'after':
      return start + length;
    case 'fromMiddle':
      return start + length / 2;
  }
}

/** What doesn't fit starts at the near edge. */
const keepWithin = (place: number, popup: number, from: number, to: number) =>
  Math.max(from, Math.min(place, to - popup));

const opposite: Partial<Record<Anchor, Anchor>> = { before: 'after', after: 'before' };

/** Along one axis. A popup that would cover its target stands on the other side if there is room for it there. */
function placeAlong(
  anchor: Anchor,
  [start, length, offset]: readonly [start: number, length: number, offset: number],
  popup: number,
  [from, to]: readonly [from: number, to: number],
): number {
  const place = (at: Anchor, by: number) => keepWithin(along(at, start + by, length, popup), popup, from, to);
  const covers = (at: number) => at < start + length && at + popup > start;
  const here = place(anchor, offset);
  const otherSide = opposite[anchor];
  if (!otherSide || !covers(here)) return here;
  const there = place(otherSide, -offset);
  return covers(there) ? here : there;
}

/**
 * The top left corner of a popup beside its target, inside the window and its padding. The offset moves it away from
 * the target, to whichever side.
 */
export function placePopover(
  direction: PopoverDirection,
  target: Point & Size,
  offset: Point,
  ...[popup, window, padding]: [popup: Size, window: Size, padding: Insets]
): Point {
  const [across, down] = anchors[direction];
  const [columns, rows] = [
    [padding.left, window.width - padding.right],
    [padding.top, window.height - padding.bottom],
  ] as const;
  return {
    x: placeAlong(across, [target.x, target.width, offset.x], popup.width, columns),
    y: placeAlong(down, [target.y, target.height, offset.y], popup.height, rows),
  };
}
