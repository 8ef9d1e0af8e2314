import { showAboveSheet } from '~/ui_kit/sheet/show_above_sheet.ts';

/** Scrolls the row whose actions are open into view above their sheet. Returns a function that scrolls back. */
export const showChosenRow = (): (() => void) | undefined =>
  showRow((sheet) => window.innerHeight - sheet.offsetHeight);

/** The same for a sheet with a text field, above which the keyboard is about to come up. */
export const showChosenRowAboveKeyboard = (): (() => void) | undefined => showRow(() => undefined);

function showRow(freeAbove: (sheet: HTMLElement) => number | undefined): (() => void) | undefined {
  const row = document.querySelector<HTMLElement>('[role="treeitem"][data-chosen]');
  const sheet = [...document.querySelectorAll<HTMLElement>('[role="dialog"]')].at(-1);
  if (!row || !sheet) return undefined;
  row.scrollIntoView({ block: 'nearest' });
  return showAboveSheet(row, freeAbove(sheet));
}
