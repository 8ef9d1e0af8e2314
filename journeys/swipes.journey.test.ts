import { expect, inject, test } from 'vitest';
import { Finger } from './finger.ts';
import { phoneAtHome } from './phone_at_home.ts';

/** Distances in pixels, to and fro. Each swipe takes the same time, so longer ones are faster. */
const swipes = [-60, -140, -250, 90, -300, 200, -40, 290, -180, 120, -280, -220, 260, 70, -110, 240];

test.each([
  ['Board', 'region', 24],
  ['Grid', 'grid', 8],
] as const)('a %s comes to rest after each swipe', async (kind, part, count) => {
  // Columns and pixels of such a phone have broken widths.
  const phone = await phoneAtHome({ viewport: { width: 412, height: 915 }, deviceScaleFactor: 2.625 });
  const { page } = phone;
  await page.goto(inject('address'));
  await page.getByRole('button', { name: 'Add a page inside' }).first().tap();
  await page.getByRole('button', { name: kind, exact: true }).tap();
  const place = page.getByRole(part).last();
  await place.waitFor();
  const finger = await Finger.on(page);
  for (let index = 0; index < count; index++) {
    await finger.swipe(page.locator('body'), swipes[index % swipes.length]!);
    // In frames: a slow machine draws few of them.
    const isAtRest = await page.evaluate(async () => {
      let lastMove = 0;
      const scrolled = () => {
        lastMove = frame;
      };
      let frame = 0;
      document.addEventListener('scroll', scrolled, { capture: true });
      while (frame < 300 && frame - lastMove < 12) {
        await new Promise(requestAnimationFrame);
        frame++;
      }
      document.removeEventListener('scroll', scrolled, { capture: true });
      return frame < 300;
    });
    expect(isAtRest, `swipe ${index}`).toBe(true);
  }
  await phone.throwAway();
});
