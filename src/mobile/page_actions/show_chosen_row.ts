import { showAboveSheet } from '~/ui_kit/sheet/show_above_sheet.ts';

/** Brings the row of the page tree whose actions were opened above the sheet, and above the keyboard if one comes. */
export function showChosenRow(isKeyboardComing = false): void {
  const row = document.querySelector('[role="treeitem"][data-chosen]');
  const sheet = [...document.querySelectorAll<HTMLElement>('[role="dialog"]')].at(-1);
  if (!row || !sheet) return;
  row.scrollIntoView({ block: 'nearest' });
  showAboveSheet(row, isKeyboardComing ? undefined : window.innerHeight - sheet.offsetHeight);
}
