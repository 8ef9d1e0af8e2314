import { Delta } from '~/editor/core/delta.ts';
import type { Node } from '~/editor/core/node.ts';
import { isInsert } from '~/editor/core/text_operation.ts';

/** No language joins as many to a letter. For some thousands a browser takes seconds, at each key. */
const mostAccents = 100;
const tooMany = new RegExp(`\\p{Mark}{${mostAccents}}`, 'u');
/** Parts them, and isn't seen. */
const nonJoiner = '\u200c';

/** The text with all its accents, but never so many joined to one letter that nobody could write on beside it. */
export function partAccents(text: Delta): Delta {
  if (!tooMany.test(text.toPlainText())) return text;
  const parted = new Delta();
  let joined = 0;
  for (const { insert, attributes } of text.operations.filter(isInsert)) {
    const signs = Array.from(insert, (sign) => {
      joined = /\p{Mark}/u.test(sign) ? joined + 1 : 0;
      return joined > 0 && joined % mostAccents === 0 ? sign + nonJoiner : sign;
    });
    parted.insert(signs.join(''), attributes);
  }
  return parted;
}

export function withPartedAccents(block: Node): Node {
  const { delta } = block;
  const parted = delta && partAccents(delta);
  const children = block.children.map(withPartedAccents);
  if (parted === delta && children.every((child, index) => child === block.children[index])) return block;
  return block.copyWith({
    ...(parted && { attributes: { ...block.attributes, delta: parted.toJson() } }),
    children: children.map((child) => child.copyWith()),
  });
}
