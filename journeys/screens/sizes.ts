import type { BrowserContextOptions } from 'playwright-core';
import { wideWindow } from '../phone.ts';

interface Size {
  readonly width: number;
  readonly height: number;
  /** By how much the browser enlarges the page. */
  readonly zoom?: number;
  readonly isWide?: boolean;
}

export const sizes: Readonly<Record<string, Size>> = {
  '360': { width: 360, height: 740 },
  '412': { width: 412, height: 870 },
  '360-side': { width: 740, height: 360 },
  '412-side': { width: 870, height: 412 },
  '360-130': { width: 360, height: 740, zoom: 1.3 },
  '360-200': { width: 360, height: 740, zoom: 2 },
  wide: { ...wideWindow.viewport, isWide: true },
  'wide-200': { ...wideWindow.viewport, isWide: true, zoom: 2 },
};

/** A device of that size, whose pictures have as many points as its screen. */
export const deviceOf = ({ width, height, zoom = 1, isWide = false }: Size) =>
  ({
    ...(isWide && wideWindow),
    viewport: { width: Math.round(width / zoom), height: Math.round(height / zoom) },
    deviceScaleFactor: zoom,
  }) satisfies BrowserContextOptions;

/** On its side a phone has a lower keyboard. */
export const keyboardOf = ({ width, height, zoom = 1 }: Size): number =>
  Math.round((width < height ? 300 : 190) / zoom);
