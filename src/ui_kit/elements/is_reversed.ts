/** Whether people read from right to left: lists, arrow keys and edges then run the other way round. */
export const isReversed = (): boolean => document.documentElement.dir === 'rtl';

/** The arrow key that means the same where people read from left to right. */
export const inReadingOrder = (key: string): string =>
  (isReversed() && { ArrowLeft: 'ArrowRight', ArrowRight: 'ArrowLeft' }[key]) || key;
