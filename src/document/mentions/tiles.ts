import type { AddBlockMenuItem } from '../blocks/document_block_type.ts';
import { insertInLine } from './insert_in_line.ts';
import { dateOf, mentionAttributes } from './mention.ts';

// What the sheet that adds blocks writes into the line at the caret.

/** Today, until a tap on it changes the day. */
export const dateTile: AddBlockMenuItem = {
  label: 'editor.date',
  icon: '16x/m_add_block_date',
  keywords: ['date', 'insert date', 'time', 'reminder'],
  color: 'aqua',
  insert: (state) => insertInLine(state, mentionAttributes(dateOf(new Date()))),
};

export const linkedDocumentTile: AddBlockMenuItem = {
  label: 'document.plugins.referencedDocument',
  icon: '16x/document',
  keywords: ['page', 'notes', 'referenced page', 'referenced document'],
  color: 'aqua',
  insert: async (state) => (await import('./page/linked_document_sheet.tsx')).mentionPage(state),
};
