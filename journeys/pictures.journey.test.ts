/*
 * Takes pictures through a page: chosen from a file, shaped, copied, deleted, undone, and read
 * late. Each test starts on a newly made page with the caret in it, and draws its own file in the
 * browser. The helpers look things up through the shared `page`, which has to be set again
 * whenever the phone gets a new browser. Most checks compare the box of the first picture with the
 * one measured at full width.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { Finger } from './finger.ts';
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
const sheet = (name: string) => page.getByRole('dialog', { name });
const pictures = () => page.getByRole('article').getByRole('img', { name: 'Image' });
const box = async () => (await pictures().first().boundingBox())!;

/** Ten by five, all of one colour. */
async function drawPicture(): Promise<Buffer> {
  const address = await page.evaluate(() => {
    const canvas = document.createElement('canvas');
    [canvas.width, canvas.height] = [1000, 500];
    canvas.getContext('2d')!.fillRect(0, 0, 1000, 500);
    return canvas.toDataURL();
  });
  // A data URL carries its base64 text after the comma; what stands before it only names the type.
  return Buffer.from(address.split(',')[1]!, 'base64');
}

/** Puts the caret into the line below the pictures. */
async function writeBelow(): Promise<void> {
  const { x, y, height } = (await pictures().last().boundingBox())!;
  await page.touchscreen.tap(x + 20, y + height + 20);
}

/** Chooses in the sheet that a tap on the first picture opens. */
async function act(name: string): Promise<void> {
  await button('Actions').first().tap();
  await sheet('Actions').getByRole('button', { name, exact: true }).tap();
}

test('a picture is added, made narrower, moved, copied and deleted, and outlives the battery', async () => {
  const buffer = await drawPicture();
  await button('Add').tap();
  await sheet('Add').getByRole('button', { name: 'Image', exact: true }).tap();
  // The wait begins before the tap and is awaited after it. The other way round, the file chooser
  // could open before anybody listens.
  const asked = page.waitForEvent('filechooser');
  await button('Choose an image').tap();
  await (await asked).setFiles({ name: 'room.png', mimeType: 'image/png', buffer });
  await pictures().waitFor();
  // The battery is empty as soon as it shows.
  await phone.losePower();
  // `losePower` kills the browser and starts another, so the old page is dead and the helpers need
  // the new one. Being offline before the address is opened, the app has only what the profile
  // kept, the picture included.
  page = phone.page;
  await phone.context.setOffline(true);
  await page.goto(inject('address'));
  await page.getByRole('treeitem', { name: 'Untitled' }).tap();
  await pictures().waitFor();
  // Its page is still on its way in.
  await settled(page);
  // Measured only once nothing moves any more, as all later widths and places are compared with
  // it. The drawing is 1000 by 500, hence the ratio of 2.
  const whole = await box();
  expect(whole.width / whole.height).toBeCloseTo(2, 1);

  await writeBelow();
  const finger = await Finger.on(page);
  await finger.swipe(page.getByRole('slider'), -50);
  // A swipe of 50 takes 100 off the width: the picture stands in the middle, and both of its edges
  // move in by 50. Its left edge returns to `whole.x` only with "Align left".
  await expect.poll(async () => whole.width - (await box()).width).toBeCloseTo(100, 0);
  await act('Align left');
  await page.mouse.click(10, 10);
  await expect.poll(async () => (await box()).x).toBe(whole.x);
  await act('Duplicate');
  await expect.poll(() => pictures().count()).toBe(2);
  await act('Delete');
  await expect.poll(() => pictures().count()).toBe(1);

  // The sheet and the keyboard make room for each other.
  await settled(page);
  await writeBelow();
  // Four steps are taken back, the latest first: the deletion (1 to 2 pictures), the copy (2 to
  // 1), the alignment (the left edge moves in again) and the width (the whole box is as it was).
  await button('Undo').tap();
  await expect.poll(() => pictures().count()).toBe(2);
  await button('Undo').tap();
  await expect.poll(() => pictures().count()).toBe(1);
  await button('Undo').tap();
  await expect.poll(async () => (await box()).x).toBeGreaterThan(whole.x);
  await button('Undo').tap();
  await expect.poll(box).toEqual(whole);
  await settled(page);

  // The width changes by taps alone, too.
  await page.getByRole('slider').first().tap();
  // Two steps narrower and one wider leave a single step, which is 20 pixels.
  for (const name of ['Narrower', 'Narrower', 'Wider', 'Close']) await button(name).tap();
  await expect.poll(async () => whole.width - (await box()).width).toBe(20);
  await settled(page);
});

test('a chosen picture comes into its page, wherever one goes before it has been read', async () => {
  const buffer = await drawPicture();
  // Every read of a blob waits for one `read` event on the window. The promise is shared, so that
  // event frees the picture and the cover together, and later reads don't wait at all.
  await page.evaluate(() => {
    const { arrayBuffer } = Blob.prototype;
    const read = new Promise((resolve) => window.addEventListener('read', resolve));
    Blob.prototype.arrayBuffer = async function () {
      await read;
      return arrayBuffer.call(this);
    };
  });
  const choose = async () => {
    const asked = page.waitForEvent('filechooser');
    await button('Choose an image').tap();
    await (await asked).setFiles({ name: 'room.png', mimeType: 'image/png', buffer });
    // The next step may follow only when this sheet is gone: `choose` runs twice, and both sheets
    // have a button of the same name.
    await button('Choose an image').waitFor({ state: 'detached' });
  };
  await button('Add').tap();
  await sheet('Add').getByRole('button', { name: 'Image', exact: true }).tap();
  await choose();
  await page.getByRole('article').getByRole('button', { name: 'Loading' }).waitFor();
  await button('Add cover').tap();
  await button('Change cover').tap();
  await page.getByRole('tab', { name: 'Upload' }).tap();
  await choose();
  // Leaves the page while both files are still unread; the event is sent only afterwards.
  await button('Back').tap();
  await page.evaluate(() => window.dispatchEvent(new Event('read')));
  await settled(page);
  await page.getByRole('treeitem', { name: 'Untitled' }).tap();
  await pictures().waitFor();
  await button('Change cover').waitFor();
  // One is the picture and one the cover. Layers that are inert lie beneath and don't count.
  await expect.poll(() => page.locator('[data-layer]:not([inert]) img[src^="blob:"]').count()).toBe(2);
});
