import { scrollersAround } from '~/ui_kit/elements/scrollers_around.ts';

/**
 * Brings a cell wholly into sight if the screen's edge cuts it off: nobody sees there what they write. The table goes no
 * further than that needs, so that the row's name stays beside it.
 */
export function showWholeCell(cell: HTMLElement): void {
  const [grid] = scrollersAround(cell);
  if (!grid) return;
  const [shown, { left, right, width }] = [grid.getBoundingClientRect(), cell.getBoundingClientRect()];
  if (left < shown.left - 1 || right > shown.right + 1) {
    cell.scrollIntoView({ block: 'nearest', inline: width > shown.width ? 'start' : 'nearest' });
  }
}
