import { useSyncExternalStore } from 'react';

/** How the rows of a tree stand, all alike. */
export interface RowShape {
  readonly height: number;
  readonly nameLines: 1 | 2;
  /** The buttons stand below the name. */
  readonly isStacked: boolean;
}

const usual: RowShape = { height: 49, nameLines: 1, isStacked: false };
const narrow: RowShape = { height: 49, nameLines: 2, isStacked: false };
const narrowest: RowShape = { height: 89, nameLines: 2, isStacked: true };

const shapeNow = (): RowShape => {
  const { innerWidth } = window;
  if (innerWidth < 260) return narrowest;
  return innerWidth < 360 ? narrow : usual;
};

const followWindow = (listener: () => void) => {
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
};

/** In a narrow window, or a large zoom, names take more room before they are cut. */
export const useRowShape = (): RowShape => useSyncExternalStore(followWindow, shapeNow);

/** Where a row of this level begins. However deep a page lies, its name keeps some room. */
export const levelStart = (level: number, indent: number, { isStacked }: RowShape): string =>
  `min(${level * indent}px, ${isStacked ? 20 : 40}%)`;
