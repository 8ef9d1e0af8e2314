/*
 * Describes the bulleted list item as data: which typed signs make one, how it behaves on enter
 * and backspace, how it is written out as Markdown, plain text and HTML, and how menus offer it.
 */
import { leaveFromEmptyItem } from '~/editor/commands/list_items.ts';
import { element } from '~/editor/core/html_node.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

export const bulletedList: DocumentBlockType = {
  type: 'bulleted_list',
  hasText: true,
  takesChildren: true,
  isIndentable: true,
  isListItem: true,
  hasTextDirection: true,
  fromSigns: (signs) => (signs === '* ' || signs === '- ' ? {} : null),
  newItem: {},
  enter: leaveFromEmptyItem,
  backspaceMakesParagraph: true,
  markdownSign: () => '* ',
  plainSign: () => '•',
  // What is nested goes inside the li, so that it stays part of its item.
  toHtml: (text, beneath) => [element('ul', [element('li', [...text, ...beneath])])],
  choices: [{ menu: 'lists', label: 'editor.bulletedList', icon: '16x/m_aa_bulleted_list' }],
  tiles: [
    {
      label: 'editor.bulletedListShortForm',
      icon: '16x/m_add_block_bulleted_list',
      keywords: ['bulleted list', 'unordered list'],
      color: 'pink',
    },
  ],
};
