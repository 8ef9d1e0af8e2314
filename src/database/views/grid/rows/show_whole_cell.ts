import { scrollersAround } from '~/ui_kit/elements/scrollers_around.ts';

/** Brings a cell to the start of the line if the screen's edge cuts it off: nobody sees there what they write. */
export function showWholeCell(cell: HTMLElement): void {
  const [grid] = scrollersAround(cell);
  if (!grid) return;
  const [shown, { left, right }] = [grid.getBoundingClientRect(), cell.getBoundingClientRect()];
  if (left < shown.left - 1 || right > shown.right + 1) {
    cell.scrollIntoView({ block: 'nearest', inline: 'start' });
  }
}
