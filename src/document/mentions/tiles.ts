import type { AddBlockMenuItem } from '../blocks/document_block_type.ts';

/** What the sheet that adds blocks writes into the line at the caret. */
export const linkedDocumentTile: AddBlockMenuItem = {
  label: 'document.plugins.referencedDocument',
  icon: '16x/document',
  color: 'aqua',
  insert: async (state) => (await import('./linked_document_sheet.tsx')).mentionPage(state),
};
