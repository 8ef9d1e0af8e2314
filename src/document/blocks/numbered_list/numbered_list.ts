/*
 * Describes the numbered list to the editor: how typed signs become an item, what Enter does in
 * it, and how it is written as Markdown, plain text and HTML. Numbers shown in text come from the
 * item's run of siblings, while typing and HTML look at the stored "number" attribute.
 */
import { plainDigits } from '~/base/writing/plain_digits.ts';
import { leaveFromEmptyItem } from '~/editor/commands/list_items.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import { element } from '~/editor/core/html_node.ts';
import type { Node } from '~/editor/core/node.ts';
import type { DocumentBlockType } from '../document_block_type.ts';
import { endDateLine } from './date_line.ts';
import { numberedListLabel, numberedListNumber } from './numbered_list_label.ts';

export const numberedList: DocumentBlockType = {
  type: 'numbered_list',
  hasText: true,
  takesChildren: true,
  isIndentable: true,
  isListItem: true,
  hasTextDirection: true,
  fromSigns: (signs, line) => {
    // "007. " would lose its noughts.
    const [, digits] = /^(0|[1-9]\d*)\. $/.exec(plainDigits(signs)) ?? [];
    // The digits are a string, so "0" passes this check and gives the number 0. That is why the
    // next line compares with null instead of asking whether the number is truthy.
    const number = digits ? Number(digits) : null;
    return number !== null && goesOn(number, line) ? { number } : null;
  },
  newItem: {},
  listBegins: 'number',
  // The date check goes first and answers false without touching the state when it doesn't apply,
  // so that the empty item still gets its turn.
  enter: (state, caret) => endDateLine(state, caret) || leaveFromEmptyItem(state, caret),
  backspaceMakesParagraph: true,
  // Held between 0 and the longest number: a run that has counted to -2 is written as "0. ".
  markdownSign: (node) => `${Math.min(Math.max(numberedListNumber(node), 0), longestNumber)}. `,
  plainSign: numberedListLabel,
  // Each item becomes a list of its own with one entry, so it has to say where it starts; 1 is
  // left out, being what HTML assumes.
  toHtml: (text, beneath, node) => {
    const start = firstNumber(node);
    const item = element('li', [...text, ...beneath]);
    return [element('ol', [item], { start: start === 1 ? undefined : `${start}` })];
  },
  choices: [{ menu: 'lists', label: 'editor.numberedList', icon: '16x/m_aa_numbered_list' }],
  tiles: [
    {
      label: 'editor.numberedListShortForm',
      icon: '16x/m_add_block_numbered_list',
      keywords: ['numbered list', 'ordered list'],
      color: 'pink',
    },
  ],
};

/** With more digits it begins no item in Markdown. */
const longestNumber = 999_999_999;

/** What the item would begin a list with: other programs count on from there as well. */
function firstNumber({ attributes }: Node): number {
  const number = attributeOf(attributes, 'number');
  return Number.isSafeInteger(number) && (number as number) >= 0 ? (number as number) : 1;
}

/** A number goes on with the list above it; where there is none, any number begins one. */
function goesOn(number: number, line: Node): boolean {
  // Walks up to the first item of the run and counts the items passed. With three items above, the
  // first storing 5, they show 5, 6 and 7, and the new line is taken for 5 + 3 = 8 but not for 9.
  let items = 0;
  let first: Node | null = null;
  for (let item = line.previous; item?.type === 'numbered_list'; item = item.previous) {
    first = item;
    items++;
  }
  const start = first && attributeOf(first.attributes, 'number');
  return typeof start !== 'number' || number === start + items;
}
