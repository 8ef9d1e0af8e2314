/** Whether people read from right to left: lists, arrow keys and edges then run the other way round. */
export const isReversed = (): boolean => document.documentElement.dir === 'rtl';
