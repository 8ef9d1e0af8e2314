import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import { attributesOf, lengthOf } from '~/editor/core/text_operation.ts';
import { type Mention, mentionKey, readMention } from './mention.ts';

/** A mention and where it stands. */
export interface PlacedMention {
  readonly mention: Mention;
  readonly node: Node;
  readonly offset: number;
}

/** All mentions in a block and beneath it, in reading order. */
export function mentionsIn(node: Node): PlacedMention[] {
  const found: PlacedMention[] = [];
  let offset = 0;
  for (const operation of node.delta?.operations ?? []) {
    const mention = readMention(attributeOf(attributesOf(operation), mentionKey));
    if (mention) found.push({ mention, node, offset });
    offset += lengthOf(operation);
  }
  // One by one: a page may have tens of thousands of blocks.
  for (const child of node.children) for (const inside of mentionsIn(child)) found.push(inside);
  return found;
}
