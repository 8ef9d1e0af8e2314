import type { Node } from '~/editor/core/node.ts';
import type { Position, Selection } from '~/editor/core/selection.ts';

/** Before the block's first letter, or before the whole block when it has no text. */
export const startOf = (node: Node): Position => ({ path: node.path, offset: 0 });

/** Behind the block's last letter; 1 is behind a block without text. */
export const endOf = (node: Node): Position => ({ path: node.path, offset: node.delta?.length ?? 1 });

export const wholeBlock = (node: Node): Selection => ({ start: startOf(node), end: endOf(node) });

let segmenter: Intl.Segmenter | undefined;

/** The word that holds the position, or the blanks or signs there; the whole block when it has no text. */
export function wordAt(node: Node, offset: number): Selection {
  const text = node.delta?.toPlainText();
  if (text === undefined) return wholeBlock(node);
  segmenter ??= new Intl.Segmenter(undefined, { granularity: 'word' });
  const word = segmenter.segment(text).containing(Math.min(offset, text.length - 1));
  const start = word?.index ?? 0;
  const { path } = node;
  return { start: { path, offset: start }, end: { path, offset: start + (word?.segment.length ?? 0) } };
}
