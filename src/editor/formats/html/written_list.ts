import type { Node } from '~/editor/core/node.ts';
import { isListSign, stylesOf } from './element_looks.ts';
import { type Element, isElement, nodesWithin, textIn } from './parse_html.ts';

/**
 * Word processors write a list as mere lines: each says how deep it stands, and begins with its sign, as "·" or "1.".
 */
export class WrittenList {
  /** The item that was added last, and those around it. */
  #open: { readonly item: Node; readonly level: number }[] = [];

  /** Puts the item beneath the one that it belongs to, or behind the blocks. */
  add(blocks: Node[], item: Node, { level, sign }: { level: number; sign: string }): void {
    if (this.#open[0]?.item !== blocks.at(-1)) this.#open = [];
    while (this.#open.length > 0 && this.#open.at(-1)!.level >= level) this.#open.pop();
    const above = this.#open.at(-1)?.item;
    const before = above ? above.children.at(-1) : blocks.at(-1);
    const number = Number.parseInt(sign.replace('(', ''), 10);
    const begins = item.type === 'numbered_list' && before?.type !== item.type;
    if (begins && number >= 0 && number !== 1) item.updateAttributes({ number });
    if (above) above.insert(item);
    else blocks.push(item);
    this.#open.push({ item, level });
  }
}

export function signOf(line: Element): string {
  for (const node of nodesWithin(line)) {
    if (isElement(node) && isListSign(stylesOf(node))) return textIn(node).trim();
  }
  return '';
}

/** "1.", "a)" or "(iv)". */
export const isNumeral = (sign: string): boolean => /^\(?(\d+|[a-z]{1,5})[.)]/i.test(sign);
