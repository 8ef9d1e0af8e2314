/*
 * Describes the quote: how it is typed, and how it goes out as Markdown and HTML.
 */
import { element } from '~/editor/core/html_node.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

export const quote: DocumentBlockType = {
  type: 'quote',
  hasText: true,
  takesChildren: false,
  hasTextDirection: true,
  // A single quotation mark and a space begin a quote; the empty object means a match without
  // attributes, null means none.
  fromSigns: (signs) => (/^["“”„] $/.test(signs) ? {} : null),
  backspaceMakesParagraph: true,
  markdownSign: () => '> ',
  toHtml: (text, beneath) => [element('blockquote', [...text, ...beneath])],
  choices: [{ menu: 'others', label: 'editor.quote', icon: '16x/m_aa_quote' }],
  tiles: [{ label: 'editor.quote', icon: '16x/m_add_block_quote', keywords: ['quote'], color: 'yellow' }],
};
