import { showAboveSheet } from '~/ui_kit/sheet/show_above_sheet.ts';

/** Brings the row of the page tree whose actions were opened above the sheet. */
export function showChosenRow(): void {
  const row = document.querySelector('[role="treeitem"][data-chosen]');
  if (row) showAboveSheet(row);
}
