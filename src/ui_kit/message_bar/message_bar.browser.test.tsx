import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { atRest, centreOf, pointerInTest } from '../stack/pointer_in_test.ts';
import { showInTest } from '../stack/show_in_test.tsx';
import { dismissMessages, showMessage } from './messages.ts';

let hide = () => {};
afterEach(() => {
  dismissMessages();
  hide();
});

test.each([
  ['top', -40],
  ['bottom', 40],
] as const)('a message at the %s is pushed off the nearer edge', async (place, way) => {
  hide = showInTest('Page');
  await expect.element(page.getByText('Page')).toBeVisible();
  showMessage('Saved', { place, duration: 1_000_000 });
  const message = page.getByText('Saved');
  await expect.element(message).toBeVisible();
  await atRest(document.body);
  const finger = pointerInTest('touch');
  for (const by of [-way, way]) {
    await expect.element(message).toBeVisible();
    const from = centreOf(message.element());
    await finger.down(from);
    await finger.moveTo({ x: from.x, y: from.y + by });
    await finger.up();
  }
  await expect.element(message).not.toBeInTheDocument();
});
