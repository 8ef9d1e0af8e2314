/*
 * Drives the message bar in a browser by touch, by mouse and with a clock that is moved by hand.
 * Each test puts up a page, calls `showMessage` and then looks for the text on the page. The queue
 * of messages belongs to its module and outlives a test, so it is emptied after each one.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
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
  // The first push leads away from the edge: the bar holds `moved` at 0, and the message must
  // survive. The second goes 40 pixels towards the edge, more than the 24 of `swipe`, and
  // dismisses it.
  for (const by of [-way, way]) {
    await expect.element(message).toBeVisible();
    const from = centreOf(message.element());
    await finger.down(from);
    await finger.moveTo({ x: from.x, y: from.y + by });
    await finger.up();
  }
  await expect.element(message).not.toBeInTheDocument();
});

test('a tap puts a message away and goes no further; the next one counts beneath it', async () => {
  const logOut = vi.fn();
  hide = showInTest(
    <>
      <input aria-label="Name" />
      <button type="button" style={{ position: 'absolute', inset: 0 }} onClick={logOut}>
        Log out
      </button>
    </>,
  );
  const field = page.getByRole('textbox');
  await expect.element(field).toBeVisible();
  (field.element() as HTMLElement).focus();
  showMessage('Copied', { duration: 1_000_000 });
  const message = page.getByText('Copied');
  await expect.element(message).toBeVisible();
  await atRest(document.body);
  const finger = pointerInTest('touch');
  // Measured while the message still stands, since the second tap needs the same spot after it is
  // gone.
  const at = centreOf(message.element());
  await finger.tap(at);
  await expect.element(message).not.toBeInTheDocument();
  expect(logOut).not.toHaveBeenCalled();
  expect(field.element().matches(':focus')).toBe(true);
  await finger.tap(at, 1000);
  await expect.poll(() => logOut.mock.calls.length).toBe(1);
});

test('under a mouse a message stays, and then for what was left of its time', async () => {
  // `performance` must be faked along with the timers: the bar takes what `performance.now()` has
  // counted off the time left.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  hide = showInTest('Page');
  showMessage('Copied', { duration: 10_000 });
  const message = page.getByText('Copied');
  await expect.element(message).toBeVisible();
  /** `expect.element` would let time go by itself. */
  const isThereAfter = async (time: number) => {
    await atRest(document.body);
    await vi.advanceTimersByTimeAsync(time);
    await atRest(document.body);
    return message.query() !== null;
  };
  // Of 10,000 ms, 9000 pass here and 1000 are left. The minute under the mouse costs nothing. Then
  // 500 pass, and the last step of 1000 exceeds the 500 that remain.
  expect(await isThereAfter(9000)).toBe(true);
  await userEvent.hover(message);
  expect(await isThereAfter(60_000)).toBe(true);
  await userEvent.hover(page.getByText('Page'));
  expect(await isThereAfter(500)).toBe(true);
  expect(await isThereAfter(1000)).toBe(false);
});
