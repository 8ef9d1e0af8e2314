import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import { attributeIn } from './element_looks.ts';
import type { Element } from './parse_html.ts';

/**
 * How deep an item says that it stands, from 1 on. Programs on the web write each item, or the items of each level, as a
 * list of their own beside the others.
 */
export function toldLevel(item: Element): number | null {
  const indent = attributeIn(item, 'data-stringify-indent');
  const level = indent ? Number(indent) + 1 : Number(attributeIn(item, 'data-aria-level'));
  return level > 0 ? level : null;
}

/** Puts each item beneath the one that it belongs to, and takes off what it says of its level. */
export function nestByLevels(blocks: readonly Node[]): Node[] {
  let around: { readonly item: Node; readonly level: number }[] = [];
  return [...blocks].filter((block) => {
    nestByLevels(block.children);
    const level = attributeOf(block.attributes, 'listLevel') as number | null;
    if (level === null) {
      around = [];
      return true;
    }
    block.updateAttributes({ listLevel: null });
    around = around.filter((outer) => outer.level < level);
    const above = around.at(-1)?.item;
    above?.insert(block);
    around.push({ item: block, level });
    return !above;
  });
}
