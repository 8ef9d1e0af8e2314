import { attributeOf } from '~/editor/core/attributes.ts';
import { Node } from '~/editor/core/node.ts';

/** What the store has of a block, to the letter. */
export interface StoredBlock {
  readonly ty: string;
  readonly data: string;
  /** Its text, where the store keeps that beside the data. */
  readonly text?: string | undefined;
}

/**
 * The type that a block has in the editor when its data can't be read. No record knows it, so it shows as a block
 * that isn't supported, and whatever an edit does to it, it is stored again as it was.
 */
export const unreadable = 'unreadable';

/** Its attributes hold what is stored: so they come along wherever the block is moved or copied. */
export const unreadableNode = (id: string, { ty, data, text }: StoredBlock): Node =>
  new Node({ type: unreadable, id, attributes: { ty, data, text: text ?? null } });

/** Null for any other block. */
export function storedUnreadable(node: Node): StoredBlock | null {
  if (node.type !== unreadable) return null;
  const [ty, data, text] = ['ty', 'data', 'text'].map((key) => attributeOf(node.attributes, key));
  // Blocks can be pasted from anywhere.
  if (typeof ty !== 'string' || typeof data !== 'string') return null;
  return { ty, data, text: typeof text === 'string' ? text : undefined };
}
