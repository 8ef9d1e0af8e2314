/*
 * Describes the plain line of text, which can be indented and hold other blocks; Enter is offered
 * to leaveFromLastLine, shared with the list commands.
 */
import { leaveFromLastLine } from '~/editor/commands/list_items.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

export const paragraph: DocumentBlockType = {
  type: 'paragraph',
  hasText: true,
  takesChildren: true,
  isIndentable: true,
  hasTextDirection: true,
  enter: leaveFromLastLine,
  choices: [{ menu: 'kinds', label: 'editor.text' }],
  tiles: [{ label: 'editor.text', icon: '16x/m_add_block_paragraph', keywords: ['text'], color: 'blue' }],
};
