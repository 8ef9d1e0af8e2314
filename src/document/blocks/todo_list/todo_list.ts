/*
 * Describes the to-do block to the editor: which typed signs begin one, how Enter and Backspace
 * leave it, and how it is written as Markdown, plain text and HTML. Besides its text it relies on
 * one attribute, `checked`, which the three writers read through the same helper at the end.
 */
import { leaveFromEmptyItem } from '~/editor/commands/list_items.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import { element, furtherIn } from '~/editor/core/html_node.ts';
import type { Node } from '~/editor/core/node.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

export const todoList: DocumentBlockType = {
  type: 'todo_list',
  hasText: true,
  takesChildren: true,
  isIndentable: true,
  isListItem: true,
  hasTextDirection: true,
  validate: ({ attributes }) => typeof attributeOf(attributes, 'checked') === 'boolean',
  // The hyphen and the mark are optional, the last space is not: `[] ` and `-[ ] ` give an open
  // to-do, `[x] ` a ticked one, `- [x] ` none.
  fromSigns: (signs) => (/^-?\[[ x]?\] $/.test(signs) ? { checked: signs.includes('x') } : null),
  newItem: { checked: false },
  enter: leaveFromEmptyItem,
  backspaceMakesParagraph: true,
  markdownSign: () => '- ',
  plainSign: (node) => (isChecked(node) ? '☑' : '☐'),
  toMarkdown: (text, node) => `[${isChecked(node) ? 'x' : ' '}] ${text}`,
  toHtml: (text, beneath, node) => {
    // In HTML the mere presence of `checked` ticks a box, so a value of 'false' would tick it too.
    const checked = isChecked(node) ? 'true' : undefined;
    const box = element('input', [], { type: 'checkbox', checked });
    return [element('div', [box, ' ', ...text, ...furtherIn(beneath)])];
  },
  choices: [
    {
      menu: 'toolbar',
      label: 'editor.checkbox',
      icon: '16x/m_toolbar_checkbox',
      attributes: { checked: false },
    },
  ],
  tiles: [
    {
      label: 'editor.checkbox',
      icon: '16x/m_add_block_checkbox',
      keywords: ['todo list', 'to-do', 'task', 'checkbox list'],
      color: 'green',
      attributes: { checked: false },
    },
  ],
};

const isChecked = ({ attributes }: Node): boolean => attributeOf(attributes, 'checked') === true;
