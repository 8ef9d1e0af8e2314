import { showAboveSheet } from '~/ui_kit/sheet/show_above_sheet.ts';

/** Brings the row of the page tree whose actions were opened above the sheet. Answers with the way back. */
export const showChosenRow = (): (() => void) | undefined =>
  showRow((sheet) => window.innerHeight - sheet.offsetHeight);

/** The same above a keyboard that is coming, too. */
export const showChosenRowAboveKeyboard = (): (() => void) | undefined => showRow(() => undefined);

function showRow(freeAbove: (sheet: HTMLElement) => number | undefined): (() => void) | undefined {
  const row = document.querySelector<HTMLElement>('[role="treeitem"][data-chosen]');
  const sheet = [...document.querySelectorAll<HTMLElement>('[role="dialog"]')].at(-1);
  if (!row || !sheet) return undefined;
  row.scrollIntoView({ block: 'nearest' });
  return showAboveSheet(row, freeAbove(sheet));
}
