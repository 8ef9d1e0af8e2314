/*
 * Runs keepPages in a real browser with a faked vendor, user agent and answer of
 * StorageManager.persist, and checks when the advice dialog comes up and how often the browser is
 * asked. A text field labelled Words is shown before each test and is the place where somebody
 * writes; its focus decides whether keepPages goes on or waits.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { services } from '~/base/services.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { keepPages } from './keep_pages.tsx';

let hide = () => {};
beforeEach(async () => {
  localStorage.clear();
  await services.reset();
  hide = showInTest(<input aria-label="Words" />);
  await expect.element(page.getByLabelText('Words')).toBeVisible();
});
afterEach(() => {
  hide();
  vi.restoreAllMocks();
});

/** A browser that is asked to keep what is stored answers so. */
const answer = (isKept: boolean) =>
  vi.spyOn(StorageManager.prototype, 'persist').mockImplementation(async () => isKept);
const advice = page.getByRole('dialog', { name: 'Keep your pages' });

test('who writes where pages are deleted after some days is told once what helps', async () => {
  vi.spyOn(navigator, 'vendor', 'get').mockReturnValue('Apple Computer, Inc.');
  answer(false);
  // Not awaited yet: the advice is open until OK is clicked, and that click comes only below.
  const told = keepPages();
  await expect.element(advice).toHaveTextContent('seven days');
  await page.getByRole('button', { name: 'OK' }).click();
  await told;
  // The first call has stored its mark, so this one gets false from isFirstTime and opens nothing.
  await keepPages();
  await expect.element(advice).not.toBeInTheDocument();
});

test('who writes already by then is told afterwards', async () => {
  vi.spyOn(navigator, 'vendor', 'get').mockReturnValue('Apple Computer, Inc.');
  answer(false);
  const words = page.getByLabelText('Words');
  await words.click();
  // The field has the focus by now, so keepPages waits for it to be left; the typing that follows
  // must neither lose the focus nor meet the dialog.
  const told = keepPages();
  await words.fill('Mine');
  await expect.element(words).toHaveFocus();
  await expect.element(advice).not.toBeInTheDocument();
  (words.element() as HTMLElement).blur();
  await page.getByRole('button', { name: 'OK' }).click();
  await told;
});

test.each([
  ['promises to keep them', 'Apple Computer, Inc.', true],
  ['deletes them only when space runs short', 'Google Inc.', false],
])('nobody is told where the browser %s', async (_, vendor, isKept) => {
  vi.spyOn(navigator, 'vendor', 'get').mockReturnValue(vendor);
  answer(isKept);
  // Each row fails another half of the condition in keepPages: the first because the storage is
  // kept, the second because this vendor doesn't delete after days.
  await keepPages();
  expect(document.querySelector('[role=dialog]')).toBeNull();
});

test('a browser that hands the question on is asked once, when somebody has written something', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(
    'Mozilla/5.0 (Android 16) Gecko/153.0 Firefox/153.0',
  );
  const persist = answer(false);
  const words = page.getByLabelText('Words');
  for (const text of ['Mine', 'And more']) {
    const asked = keepPages();
    await words.click();
    await words.fill(text);
    // In the first round the words are there but the field still has the focus, so the count is 0.
    // In the second it is 1 from the round before and has to stay so.
    expect(persist).toHaveBeenCalledTimes(text === 'Mine' ? 0 : 1);
    (words.element() as HTMLElement).blur();
    await asked;
  }
  expect(persist).toHaveBeenCalledTimes(1);
});
