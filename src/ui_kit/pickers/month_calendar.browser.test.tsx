/*
 * Draws the month calendar in a real browser, as both its layout and its clock need one. The first
 * test measures whether days line up with their weekdays and are reached by taps, the second moves
 * a faked clock past midnight. `hide` holds what takes the current calendar away, and is called
 * before another one is drawn and after a test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { showInTest } from '../stack/show_in_test.tsx';
import { MonthCalendar } from './month_calendar.tsx';

let hide = () => {};
afterEach(async () => {
  vi.useRealTimers();
  hide();
  await page.viewport(375, 812);
});

/**
 * The horizontal middles of the first seven matches: one week, from its first day to its last.
 */
const middlesOf = (selector: string) =>
  [...document.querySelectorAll(selector)].slice(0, 7).map((element) => {
    const { left, right } = element.getBoundingClientRect();
    return (left + right) / 2;
  });

// A phone of 360 pixels, and what it has left when its browser shows all twice as large.
test.each([360, 180])(
  'in a window of %i pixels each day stands below its weekday and gets its taps',
  async (width) => {
    await page.viewport(width, 740);
    for (const isPage of [true, false]) {
      // The calendar of the round before would otherwise stay, and be measured too.
      hide();
      hide = showInTest(
        <MonthCalendar focusedDay={new Date(2027, 4, 1)} onPageChanged={() => {}} isPage={isPage} />,
      );
      await expect.element(page.getByRole('button', { name: /May 14, 2027/ })).toBeVisible();
      const weekdays = middlesOf('[class*=weekdays] > span');
      // The months beside the one in sight are inert, and left out.
      const days = middlesOf('[class*=month]:not([inert]) button > span');
      for (const [place, day] of days.entries()) expect(Math.abs(day - weekdays[place]!)).toBeLessThan(2);
      // Alone in a test, a page has no height.
      if (isPage) continue;
      const tapped = page.getByRole('button', { name: /May 14, 2027/ }).element();
      const { right, top } = tapped.getBoundingClientRect();
      // Near its right edge and its top, well away from the number, the point must still hit the
      // button itself.
      expect(document.elementFromPoint(right - 2, top + 10)).toBe(tapped);
    }
  },
);

test('the ring goes on to the next day at midnight', async () => {
  // `setTimeout` stays real, for `expect.poll` waits with it.
  vi.useFakeTimers({
    now: new Date(2027, 4, 14, 23, 59, 30),
    toFake: ['Date', 'setInterval', 'clearInterval'],
  });
  hide = showInTest(<MonthCalendar focusedDay={new Date(2027, 4, 1)} onPageChanged={() => {}} />);
  const ringed = () => document.querySelector('[aria-current=date]')?.textContent;
  await expect.poll(ringed).toBe('14');
  // From 23:59:30 this leads to 00:00:30 on the 15th.
  vi.advanceTimersByTime(60_000);
  await expect.poll(ringed).toBe('15');
  // The device slept, and its timers with it.
  vi.setSystemTime(new Date(2027, 4, 18, 8));
  // Setting the time runs no timers, so the new day has to be noticed on the focus event.
  window.dispatchEvent(new Event('focus'));
  await expect.poll(ringed).toBe('18');
});
