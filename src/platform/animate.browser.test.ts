/*
 * Plays an animation, covers and uncovers the page, then animates again and checks that the row
 * can be hit. It needs Chromium, whose debugging session can force a garbage collection.
 */
import { expect, onTestFinished, test } from 'vitest';
import { cdp } from 'vitest/browser';
import { animate } from './animate.ts';

/**
 * The second callback runs only after the frame of the first has been through style and layout.
 */
const drawn = () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));

test('what moves once a sheet is gone from it can be pressed', async () => {
  const session = cdp() as unknown as { send: (method: string) => Promise<void> };
  const page = document.body.appendChild(document.createElement('main'));
  onTestFinished(() => page.remove());
  const row = page.appendChild(document.createElement('div'));
  row.textContent = 'Order desk lamps';
  const move = async () => {
    await animate(row, { translate: ['40px', '0px'] }, { duration: 20 }).finished;
    await drawn();
  };
  await move();
  // Stands for the sheet: nothing inside an inert element can be hit.
  page.inert = true;
  await drawn();
  // Removes the last animation, but not the style that the browser has cached for it.
  await session.send('HeapProfiler.collectGarbage');
  await drawn();
  page.inert = false;
  await drawn();
  await move();
  const { left, top } = row.getBoundingClientRect();
  expect(document.elementFromPoint(left + 5, top + 5)).toBe(row);
});
