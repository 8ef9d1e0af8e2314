import type { Attributes } from './attributes.ts';
import { Delta } from './delta.ts';
import { Node } from './node.ts';

type Parts = {
  attributes?: Attributes;
  text?: string;
  delta?: Delta;
  textDirection?: string;
  children?: readonly Node[];
};

/** The plain block of text that edits make wherever nothing else is asked for. */
export const paragraphNode = ({
  attributes,
  text = '',
  delta = new Delta().insert(text),
  textDirection,
  children,
}: Parts = {}): Node =>
  new Node({
    type: 'paragraph',
    attributes: { delta: delta.toJson(), ...attributes, ...(textDirection && { textDirection }) },
    children,
  });

/** A line that somebody can begin to write in. */
export const isEmptyLine = (node: Node | null | undefined): boolean =>
  node?.type === 'paragraph' && !node.delta?.length && !node.childAt(0);
