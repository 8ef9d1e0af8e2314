import { goOnWithItem } from '~/editor/commands/list_items.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

export const todoList: DocumentBlockType = {
  type: 'todo_list',
  hasText: true,
  takesChildren: true,
  isIndentable: true,
  hasTextDirection: true,
  validate: ({ attributes }) => typeof attributeOf(attributes, 'checked') === 'boolean',
  fromSigns: (signs) => (/^-?\[x?\] $/.test(signs) ? { checked: signs.includes('x') } : null),
  enter: goOnWithItem({ checked: false }),
  backspaceMakesParagraph: true,
  choices: [
    {
      menu: 'toolbar',
      label: 'editor.checkbox',
      icon: '16x/m_toolbar_checkbox',
      attributes: { checked: false },
    },
  ],
};
