import { expect, test } from 'vitest';
import { type PopoverDirection, placePopover, placeWhereRoomIs } from './place_popover.ts';

const window = { width: 400, height: 800 };
const target = { x: 150, y: 300, width: 100, height: 40 };
const popup = { width: 60, height: 20 };
const padding = { left: 8, top: 10, right: 12, bottom: 14 };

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

test.each(Object.entries(places))('%s', (direction, [x, y]) => {
  expect(placePopover(direction as PopoverDirection, target, popup, window, padding)).toEqual({ x, y });
});

test.each([
  ['the left edge', { x: 0, y: 300 }, popup, 'leftWithTopAligned', [8, 300]],
  ['the right edge', { x: 350, y: 300 }, popup, 'rightWithTopAligned', [328, 300]],
  ['the top edge', { x: 150, y: 0 }, popup, 'topWithLeftAligned', [150, 10]],
  ['the bottom edge', { x: 150, y: 790 }, popup, 'bottomWithLeftAligned', [150, 766]],
  ['a popup larger than the window', { x: 150, y: 300 }, { width: 900, height: 900 }, 'center', [8, 10]],
] as const)('stays inside at %s', (_, corner, size, direction, [x, y]) => {
  expect(placePopover(direction, { ...target, ...corner }, size, window, padding)).toEqual({ x, y });
});

test.each([
  ['with room below', { x: 150, y: 300 }, popup, 'bottomWithLeftAligned', { x: 0, y: 4 }, [150, 344]],
  ['at the lower edge', { x: 150, y: 740 }, popup, 'bottomWithLeftAligned', { x: 0, y: 4 }, [150, 716]],
  ['at the right edge', { x: 280, y: 300 }, popup, 'rightWithTopAligned', { x: 8, y: 0 }, [212, 300]],
  [
    'without room anywhere',
    { x: 150, y: 300 },
    { width: 60, height: 600 },
    'bottomWithLeftAligned',
    { x: 0, y: 4 },
    [150, 186],
  ],
] as const)('stands beside its target %s', (_, corner, size, direction, offset, [x, y]) => {
  const place = placeWhereRoomIs(direction, { ...target, ...corner }, offset, size, window, padding);
  expect(place).toEqual({ x, y });
});
