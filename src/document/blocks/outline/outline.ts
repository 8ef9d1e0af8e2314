/*
 * An outline stores neither text nor children; what it lists is gathered from the document's
 * headings when it is drawn.
 */
import type { DocumentBlockType } from '../document_block_type.ts';

export const outline: DocumentBlockType = {
  type: 'outline',
  hasText: false,
  takesChildren: false,
  hasColor: true,
  tiles: [
    {
      label: 'document.selectionMenu.outline',
      icon: '16x/m_add_block_bulleted_list',
      keywords: ['outline', 'table of contents'],
      color: 'purple',
    },
  ],
};
