import type { Attributes } from './attributes.ts';
import { Delta } from './delta.ts';
import { Node } from './node.ts';

/** The standard blocks. A block holds text when its attributes have a "delta". */

type Parts = { attributes?: Attributes; delta?: Delta; children?: readonly Node[] };

const textAttributes = (delta = new Delta()): Attributes => ({ delta: delta.toJson() });

export const paragraphNode = ({
  attributes,
  text = '',
  delta = new Delta().insert(text),
  textDirection,
  children,
}: Parts & { text?: string; textDirection?: string } = {}): Node =>
  new Node({
    type: 'paragraph',
    attributes: { ...textAttributes(delta), ...attributes, ...(textDirection && { textDirection }) },
    children,
  });

export const dividerNode = (): Node => new Node({ type: 'divider' });

/** Here and below, attributes that are given replace the empty text too. */
export const headingNode = (
  level: number,
  { attributes, delta }: Pick<Parts, 'attributes' | 'delta'> = {},
): Node => new Node({ type: 'heading', attributes: { ...(attributes ?? textAttributes(delta)), level } });

export const quoteNode = ({ attributes, delta, children }: Parts = {}): Node =>
  new Node({ type: 'quote', attributes: attributes ?? textAttributes(delta), children });

export const todoListNode = (checked: boolean, { attributes, children }: Omit<Parts, 'delta'> = {}): Node =>
  new Node({ type: 'todo_list', attributes: { ...(attributes ?? textAttributes()), checked }, children });

export const numberedListNode = ({ attributes, children }: Omit<Parts, 'delta'> = {}): Node =>
  new Node({
    type: 'numbered_list',
    attributes: attributes ?? { ...textAttributes(), number: null },
    children,
  });

/** Always holds text: the given attributes are laid over an empty one. */
export const bulletedListNode = ({ attributes, children }: Omit<Parts, 'delta'> = {}): Node =>
  new Node({ type: 'bulleted_list', attributes: { ...textAttributes(), ...attributes }, children });
