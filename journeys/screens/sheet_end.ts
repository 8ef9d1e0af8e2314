import type { Page } from 'playwright-core';
import type { Finger } from '../finger.ts';
import { pass } from '../settled.ts';

/** Whether a sheet is on top that is too high for a phone on its side. */
export const hasSheet = (page: Page): Promise<boolean> =>
  page.evaluate(() => {
    const sheet = [...document.querySelectorAll<HTMLElement>('[data-layer]:not([inert]) [role="dialog"]')].at(
      -1,
    );
    return sheet !== undefined && sheet.offsetHeight > 280;
  });

/** What a finger can scroll in the sheet on top. */
const scrolledInSheet = (page: Page) =>
  page.evaluate(() => {
    const sheet = [...document.querySelectorAll('[data-layer]:not([inert]) [role="dialog"]')].at(-1);
    const scroller = [...(sheet?.querySelectorAll('*') ?? [])].find(
      (element) =>
        element.scrollHeight > element.clientHeight + 1 &&
        /auto|scroll/.test(getComputedStyle(element).overflowY) &&
        // Not the wheels of a time picker, which have no end, nor text fields.
        !element.matches('[role="spinbutton"], textarea'),
    );
    if (!scroller) return undefined;
    const { left, top, bottom } = scroller.getBoundingClientRect();
    return {
      isWhole: bottom <= innerHeight + 1,
      scrolled: scroller.scrollTop,
      height: bottom - top,
      isAtEnd: scroller.scrollTop + scroller.clientHeight >= scroller.scrollHeight - 1,
      /** Near the left edge, where there is no control that would take the drag. */
      hold: { x: left + 16, y: Math.min(bottom, innerHeight) - 16 },
    };
  });

/** Drags the top sheet up to its full height and then to its end, and tells what keeps a finger from that. */
export async function barsToSheetEnd(page: Page, finger: Finger): Promise<string[]> {
  let sheet = await scrolledInSheet(page);
  while (sheet && !sheet.isAtEnd) {
    const { hold, height, scrolled } = sheet;
    await finger.draw(hold, { x: hold.x, y: hold.y - height * 0.8 });
    // It grows with a motion of its own.
    await pass(page, 250);
    const next = await scrolledInSheet(page);
    if (next && next.scrolled > scrolled)
      return next.isWhole ? [] : ['The end of the sheet lies below the screen’s.'];
    if (next && next.height <= height)
      return [`No finger scrolls the sheet, of which ${height} pixels are in sight.`];
    sheet = next;
  }
  return [];
}
