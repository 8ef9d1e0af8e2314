/*
 * Taps, focuses an element, types and reads the key walk mark, to show which keys set it from a
 * button, a field and a text that uses Tab itself.
 */
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { isKeyWalk } from './key_walk.ts';
import { centreOf, pointerInTest } from './pointer_in_test.ts';
import { showInTest } from './show_in_test.tsx';

let hide = () => {};
afterEach(() => hide());

test('the focus shows from the first step with keys until the next touch', async () => {
  // React runs this before the event bubbles to the window, so the listener there finds
  // defaultPrevented set and doesn't take Tab for a step.
  const keepTab = (event: React.KeyboardEvent) => event.key === 'Tab' && event.preventDefault();
  hide = showInTest(
    <>
      <button type="button">Button</button>
      <textarea aria-label="Text with tabs" onKeyDown={keepTab} />
      <input aria-label="Field" />
    </>,
  );
  const button = page.getByRole('button');
  await expect.element(button).toBeVisible();
  const isFramed = () => getComputedStyle(button.element()).outlineStyle !== 'none';
  const walksAfter = async (element: Element, keys: string) => {
    await pointerInTest('touch').tap(centreOf(button.element()));
    await expect.poll(isKeyWalk).toBe(false);
    (element as HTMLElement).focus();
    await userEvent.keyboard(keys);
    return isKeyWalk();
  };
  const text = page.getByLabelText('Text with tabs').element();
  expect(await walksAfter(text, 'a{ArrowLeft}{Tab}{Enter}{Backspace}')).toBe(false);
  // After typing, browsers match `:focus-visible` on a focus set by script, yet without the mark
  // no frame may show.
  (button.element() as HTMLElement).focus();
  expect(isFramed()).toBe(false);

  expect(await walksAfter(button.element(), 'a{Enter}')).toBe(false);
  expect(await walksAfter(button.element(), '{ArrowDown}')).toBe(true);
  expect(isFramed()).toBe(true);
  // With Shift held, the key is still "Tab", so walking backwards out of a field counts too.
  expect(await walksAfter(page.getByLabelText('Field').element(), '{Shift>}{Tab}{/Shift}')).toBe(true);
});
