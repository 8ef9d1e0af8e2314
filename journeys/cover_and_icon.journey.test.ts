/*
 * Gives a page an icon and a cover of one's own, then opens the app without a network and looks
 * for both in the lists and on the page. Pictures are made in the test, so no file is needed. At
 * the end both are removed and Undo brings the cover back.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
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
/**
 * The app shows people's own pictures from `blob:` addresses, which tells them from others. Hidden
 * ones aren't counted.
 */
const ownPicture = (within = 'main') => page.locator(`${within} img[src^="blob:"]`).filter({ visible: true });

/**
 * `toDataURL` gives a PNG as 'data:image/png;base64,…', and what follows the comma is the file.
 */
async function drawPicture(): Promise<Buffer> {
  const address = await page.evaluate(() => document.createElement('canvas').toDataURL());
  return Buffer.from(address.split(',')[1]!, 'base64');
}

test('a page gets a cover and an icon, by which people find it again without a network', async () => {
  await page.keyboard.type('Moving day');
  await button('Add icon').tap();
  await button('grinning face').first().tap();
  await button('Page icon 😀').waitFor();
  await button('Add cover').tap();

  const upload = async (mimeType: string, buffer: Buffer) => {
    await button('Change cover').tap();
    await page.getByRole('tab', { name: 'Upload' }).tap();
    // Begun before the tap, or the file chooser could open with nobody waiting for it.
    const asked = page.waitForEvent('filechooser');
    await button('Choose an image').tap();
    await (await asked).setFiles({ name: 'room.png', mimeType, buffer });
  };
  // Named and declared as a PNG, but an SVG inside: it must be refused for its content.
  await upload('image/png', Buffer.from('<svg xmlns="http://www.w3.org/2000/svg"/>'));
  await page.getByText('Only PNG, JPEG, GIF and WebP images can be added.').waitFor();
  await upload('image/png', await drawPicture());
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await ownPicture().last().waitFor();

  await settled(page);
  // Comes after `settled`, so that the app, the page and the picture can then be opened from what
  // the phone has stored.
  await phone.context.setOffline(true);
  await page.goto(inject('address'));
  await page.getByRole('treeitem', { name: 'Moving day' }).getByText('😀').waitFor();
  await page.getByRole('listitem').getByText('😀').waitFor();
  await ownPicture('li').waitFor();
  await page.getByRole('treeitem', { name: 'Moving day' }).tap();
  await ownPicture().last().waitFor();

  await button('Remove cover').tap();
  await button('Remove icon').tap();
  await button('Add icon').waitFor();
  expect(await ownPicture().count()).toBe(0);
  await page.getByRole('article').getByText('Moving day').tap();
  // One Undo has to bring the cover back, although the icon was removed after it.
  await button('Undo').tap();
  await ownPicture().last().waitFor();
  await settled(page);
});
