import { goOnWithItem } from '~/editor/commands/list_items.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

export const numberedList: DocumentBlockType = {
  type: 'numbered_list',
  hasText: true,
  takesChildren: true,
  isIndentable: true,
  hasTextDirection: true,
  fromSigns: (signs, line) => {
    const number = /^\d+\. $/.test(signs) ? Number.parseInt(signs, 10) : null;
    return number !== null && goesOn(number, line) ? { number } : null;
  },
  enter: goOnWithItem(),
  backspaceMakesParagraph: true,
  choices: [{ menu: 'lists', label: 'editor.numberedList', icon: '16x/m_aa_numbered_list' }],
};

/** A number goes on with the list above it; where there is none, any number begins one. */
function goesOn(number: number, line: Node): boolean {
  let items = 0;
  let first: Node | null = null;
  for (let item = line.previous; item?.type === 'numbered_list'; item = item.previous) {
    first = item;
    items++;
  }
  const start = first && attributeOf(first.attributes, 'number');
  return typeof start !== 'number' || number === start + items;
}
