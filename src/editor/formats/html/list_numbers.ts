import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { attributeIn } from './element_looks.ts';
import { type Element, isElement } from './parse_html.ts';
import { toldLevel } from './told_levels.ts';

/** Tells for each item of a list, in their order, which number it has. Null for one that goes on from the list before. */
export function countItems(list: Element): (item: Element) => number | null {
  const isCountdown = attributeIn(list, 'reversed') !== undefined;
  const items = list.childNodes.filter((node) => isElement(node) && node.tagName === 'li');
  const start = numberIn(list, 'start');
  let next = start ?? (isCountdown ? items.length : 1);
  return (item) => {
    if (start === null && toldLevel(item) !== null) return numberIn(item, 'value');
    const number = numberIn(item, 'value') ?? next;
    next = number + (isCountdown ? -1 : 1);
    return number;
  };
}

function numberIn(element: Element, name: string): number | null {
  const number = Number.parseInt(attributeIn(element, name) ?? '', 10);
  return number >= 0 ? number : null;
}

/**
 * Removes the numbers that the items have anyway, since a list counts on from its first item. Before an item with
 * another number, an empty line begins a new list.
 */
export function partByNumbers(blocks: readonly Node[]): Node[] {
  let next: number | null = null;
  return blocks.flatMap((block) => {
    const children = partByNumbers(block.children);
    if (children.length > block.children.length) {
      block.removeChildren(0, block.children.length);
      block.insertAll(children);
    }
    if (block.type !== 'numbered_list') {
      next = null;
      return [block];
    }
    const number = (attributeOf(block.attributes, 'number') as number | null) ?? next ?? 1;
    const isApart = next !== null && number !== next;
    if (number === (isApart ? 1 : (next ?? 1))) block.updateAttributes({ number: null });
    next = number + 1;
    return isApart ? [paragraphNode(), block] : [block];
  });
}
