/*
 * Describes a divider as a block without text or children: three signs make one, and it is written
 * out as `---` in Markdown and `hr` in HTML.
 */
import { element } from '~/editor/core/html_node.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

export const divider: DocumentBlockType = {
  type: 'divider',
  hasText: false,
  takesChildren: false,
  // Some keyboards make a dash of the first two.
  fromSigns: (signs) => (['---', '—-', '***', '___'].includes(signs) ? {} : null),
  toMarkdown: () => '---',
  toHtml: () => [element('hr')],
  tiles: [
    {
      label: 'editor.divider',
      icon: '16x/m_add_block_divider',
      keywords: ['divider', 'horizontal rule'],
      color: 'green',
    },
  ],
};
