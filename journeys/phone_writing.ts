import type { BrowserContextOptions, Page } from 'playwright-core';
import { inject } from 'vitest';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { giveSoftKeyboard } from './soft_keyboard.ts';

/**
 * A phone on which somebody has just made a page: the caret stands in it, and the keyboard is up. `prepare` does what
 * has to be done before the app starts.
 */
export async function phoneWriting(
  options?: BrowserContextOptions,
  prepare?: (page: Page) => Promise<unknown>,
): Promise<Phone> {
  const phone = await phoneAtHome(options);
  const { page } = phone;
  await giveSoftKeyboard(page);
  await prepare?.(page);
  await page.goto(inject('address'));
  await page.getByRole('button', { name: 'New page', exact: true }).tap();
  await page.getByRole('toolbar').waitFor();
  await page.waitForFunction(() => window.visualViewport!.height < window.innerHeight);
  return phone;
}
