/*
 * Pastes four addresses and checks the card that each becomes, then reloads without a network to
 * see what the first has kept. A route answers for the `.example` hosts, and each pasted one
 * stands for another outcome: a title and a picture, a page with neither, a failed request, and no
 * answer. The route has to be set before the first paste, which can already set off a request.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { Phone } from './phone.ts';
import { phoneWriting } from './phone_writing.ts';
import { settled } from './settled.ts';

let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneWriting();
  page = phone.page;
});
afterEach(() => phone.throwAway());

const button = (name: string) => page.getByRole('button', { name, exact: true });
const card = (address: string) => page.getByRole('link', { name: address });

/** Pastes an address. It is copied and then deleted, since text that was cut would be pasted back in its old form. */
async function paste(address: string): Promise<void> {
  // Shift+Home selects back to the start of the line, so the address has to stand alone on it.
  await page.keyboard.type(address);
  await page.keyboard.press('Shift+Home');
  await page.keyboard.press('Control+c');
  await page.keyboard.press('Backspace');
  await page.keyboard.press('Control+v');
}

test('a pasted address becomes a card with what its page tells of itself', async () => {
  // Without this header the browser keeps an answer from another origin away from the app's
  // scripts.
  const allowed = { 'access-control-allow-origin': '*' };
  const answer = (body: string) => ({ contentType: 'text/html', headers: allowed, body });
  await page.context().route('https://*.example/**', (route) => {
    const { hostname } = new URL(route.request().url());
    if (hostname === 'full.example') {
      return route.fulfill(
        answer('<title>North room</title><meta property="og:image" content="https://picture.example/a.svg">'),
      );
    }
    if (hostname === 'picture.example') {
      const body = '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>';
      return route.fulfill({ contentType: 'image/svg+xml', headers: allowed, body });
    }
    if (hostname === 'bare.example') return route.fulfill(answer('<p>Hello'));
    if (hostname === 'refusing.example') return route.abort();
    // The last one never answers.
    return undefined;
  });
  await paste('https://full.example/plan');
  // Three different failures must end in the same words, with the host's name as the title.
  // Waiting for each card keeps the next address from being typed too early.
  for (const name of ['bare', 'refusing', 'silent']) {
    await paste(`https://${name}.example/`);
    await card(`${name}.example No preview available`).waitFor();
  }
  // One picture for four cards: the other three must not leave an empty or broken image behind.
  await expect.poll(() => page.locator('article img').count()).toBe(1);

  await settled(page);
  // From here on the title can come only from what the phone has kept, as `full.example` is out of
  // reach.
  await page.context().setOffline(true);
  await page.reload();
  await card('North room full.example/plan').waitFor();

  // A tap needs a locator that fits a single element, hence `first`.
  await button('Actions').first().tap();
  await button('Copy link').tap();
  await page.getByText('The link has been copied.').waitFor();
});
