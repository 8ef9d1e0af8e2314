/*
 * Checks the placing of popovers as plain arithmetic, with no page involved. The first table has
 * each direction with ample room, the second the cases where the window's edges push the popup
 * back or send it to the other side of its target.
 */
import { expect, test } from 'vitest';
import { type PopoverDirection, placePopover } from './place_popover.ts';

const window = { width: 400, height: 800 };
const target = { x: 150, y: 300, width: 100, height: 40 };
const popup = { width: 60, height: 20 };
/**
 * Each side differs, so mixing up two of them would show. The popup may use 8 to 388 across and 10
 * to 786 down.
 */
const padding = { left: 8, top: 10, right: 12, bottom: 14 };

/**
 * The target spans 150 to 250 across and 300 to 340 down. For 'bottomWithCenterAligned' x is 150 +
 * (100 - 60) / 2 = 170 and y is 300 + 40 = 340.
 */
const places: Record<PopoverDirection, [x: number, y: number]> = {
  topLeft: [90, 280],
  topRight: [250, 280],
  bottomLeft: [90, 340],
  bottomRight: [250, 340],
  center: [200, 320],
  topWithLeftAligned: [150, 280],
  topWithCenterAligned: [170, 280],
  topWithRightAligned: [190, 280],
  rightWithTopAligned: [250, 300],
  rightWithCenterAligned: [250, 310],
  rightWithBottomAligned: [250, 320],
  bottomWithLeftAligned: [150, 340],
  bottomWithCenterAligned: [170, 340],
  bottomWithRightAligned: [190, 340],
  leftWithTopAligned: [90, 300],
  leftWithCenterAligned: [90, 310],
  leftWithBottomAligned: [90, 320],
};

const inPlace = { x: 0, y: 0 };

test.each(Object.entries(places))('%s', (direction, [x, y]) => {
  const place = placePopover(direction as PopoverDirection, target, inPlace, popup, window, padding);
  expect(place).toEqual({ x, y });
});

const large = { width: 900, height: 900 };
const high = { width: 60, height: 600 };

// At the lower edge the popup would start at 784, is held back to 766 and covers the target, so it
// goes above: 740 - 4 - 20 = 716. Without room anywhere both sides cover the target, and the
// wanted side stays, held back to 786 - 600 = 186.
test.each([
  ['with room below', { x: 150, y: 300 }, popup, 'bottomWithLeftAligned', { x: 0, y: 4 }, [150, 344]],
  ['at the lower edge', { x: 150, y: 740 }, popup, 'bottomWithLeftAligned', { x: 0, y: 4 }, [150, 716]],
  ['at the upper edge', { x: 150, y: 0 }, popup, 'topWithLeftAligned', { x: 0, y: -4 }, [150, 44]],
  ['at the right edge', { x: 280, y: 300 }, popup, 'rightWithTopAligned', { x: 8, y: 0 }, [212, 300]],
  ['at the left edge', { x: 0, y: 300 }, popup, 'leftWithTopAligned', { x: -8, y: 0 }, [108, 300]],
  ['in a corner', { x: 280, y: 740 }, popup, 'bottomRight', { x: 5, y: 5 }, [215, 715]],
  ['that begins near the edge', { x: 370, y: 300 }, popup, 'bottomWithLeftAligned', inPlace, [328, 340]],
  ['without room anywhere', { x: 150, y: 300 }, high, 'bottomWithLeftAligned', { x: 0, y: 4 }, [150, 186]],
  ['in too small a window', { x: 150, y: 300 }, large, 'center', inPlace, [8, 10]],
] as const)('stands beside its target %s', (_, corner, size, direction, offset, [x, y]) => {
  const place = placePopover(direction, { ...target, ...corner }, offset, size, window, padding);
  expect(place).toEqual({ x, y });
});
