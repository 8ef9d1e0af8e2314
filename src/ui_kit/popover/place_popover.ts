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
export interface Size {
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

/** The top left corner of a popup beside its target, inside the window and its padding. */
export function placePopover(
  direction: PopoverDirection,
  target: Point & Size,
  popup: Size,
  window: Size,
  padding: Insets,
): Point {
  const [across, down] = anchors[direction];
  return {
    x: keepWithin(
      along(across, target.x, target.width, popup.width),
      popup.width,
      padding.left,
      window.width - padding.right,
    ),
    y: keepWithin(
      along(down, target.y, target.height, popup.height),
      popup.height,
      padding.top,
      window.height - padding.bottom,
    ),
  };
}

const opposite = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' } as const;

/**
 * The same with the target moved by an offset. A popup that would cover its target stands on the other side, as far
 * from it, if there is room for it there.
 */
export function placeWhereRoomIs(
  direction: PopoverDirection,
  target: Point & Size,
  offset: Point,
  ...[popup, window, padding]: [popup: Size, window: Size, padding: Insets]
): Point {
  const place = (to: PopoverDirection, by: Point) =>
    placePopover(to, { ...target, x: target.x + by.x, y: target.y + by.y }, popup, window, padding);
  const here = place(direction, offset);
  const side = /^(top|bottom|left|right)/.exec(direction)?.[0] as keyof typeof opposite | undefined;
  if (!side) return here;
  const isBeside = side === 'left' || side === 'right';
  const covers = ({ x, y }: Point) =>
    isBeside
      ? x < target.x + target.width && x + popup.width > target.x
      : y < target.y + target.height && y + popup.height > target.y;
  if (!covers(here)) return here;
  const there = place(
    direction.replace(side, opposite[side]) as PopoverDirection,
    isBeside ? { x: -offset.x, y: offset.y } : { x: offset.x, y: -offset.y },
  );
  return covers(there) ? here : there;
}
