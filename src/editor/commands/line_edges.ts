import type { Towards } from './word_steps.ts';

/** Where the line around the offset begins or ends in a text of several lines. */
export function lineEdge(text: string, offset: number, towards: Towards): number {
  if (towards === 'start') return text.slice(0, offset).lastIndexOf('\n') + 1;
  const end = text.indexOf('\n', offset);
  return end < 0 ? text.length : end;
}
