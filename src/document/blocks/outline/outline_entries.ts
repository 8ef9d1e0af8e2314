import { attributeOf } from '~/editor/core/attributes.ts';
import type { BlockTypes } from '~/editor/core/block_types.ts';
import type { Document } from '~/editor/core/document.ts';
import type { Node } from '~/editor/core/node.ts';

export interface OutlineEntry {
  readonly heading: Node;
  readonly text: string;
  readonly level: number;
}

/** The headings with words that stand in no other block. */
export const outlineOf = ({ root }: Document, types: BlockTypes): readonly OutlineEntry[] =>
  root.children
    .filter(({ type }) => type === 'heading')
    .map((heading) => ({
      heading,
      text: heading.delta ? types.inWords(heading.delta).toPlainText() : '',
      level: Number(attributeOf(heading.attributes, 'level')),
    }))
    .filter(({ text }) => text !== '');

export const isSameOutline = (a: readonly OutlineEntry[], b: readonly OutlineEntry[]): boolean =>
  a.length === b.length &&
  a.every(({ heading, text, level }, index) => {
    const other = b[index]!;
    return heading === other.heading && text === other.text && level === other.level;
  });
