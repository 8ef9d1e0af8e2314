/*
 * Tests the AI features in a build that points to a local server in place of the real services,
 * and checks that a build without such a server shows none of them. A test sets `service.respond`
 * before the tap that causes a request, and the service keeps every question in `asked` for later
 * checks. The first test is one long story in which each step builds on the text and selection
 * left by the one before. At its end it looks through requests and stored files for the key.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import {
  AIServerInTest,
  pieceOf,
  type Question,
  sendPieces,
} from '../src/document/ai/testing/ai_server_in_test.ts';
import { obstacles } from './obstacles.ts';
import { Phone } from './phone.ts';
import { phoneWriting } from './phone_writing.ts';
import { type BuiltApp, serveBuiltApp } from './serve_app.ts';
import { settled } from './settled.ts';
import { giveSoftKeyboard } from './soft_keyboard.ts';

/**
 * An unusual text, so that finding it in a header or file can only mean that the app put it there.
 */
const key = 'sk-4711-0815';
const service = new AIServerInTest();
let server: string;
let app: BuiltApp;
let phone: Phone;
let page: Page;
beforeAll(async () => {
  server = await service.open();
  // The addresses are fixed when the app is built, so the service has to be open before.
  app = await serveBuiltApp(0, {
    VITE_OPENAI_URL: server,
    VITE_OPENAI_MODEL: 'm',
    VITE_STABILITY_AI_URL: server,
  });
});
// Only the phone is new for each test. The service keeps its last answer and all questions.
afterEach(() => phone.throwAway());
afterAll(async () => {
  await app?.close();
  await service.close();
});

const button = (name: string) => page.getByRole('button', { name, exact: true });
const add = async (tile: string) => {
  // The keyboard lifts the toolbar.
  await settled(page);
  await button('Add').tap();
  await page.getByRole('dialog', { name: 'Add' }).getByRole('button', { name: tile, exact: true }).tap();
};
/**
 * Drops blank lines, so that the gaps between blocks don't matter to the comparison.
 */
const lines = async () =>
  (await page.getByRole('article').innerText()).split('\n').filter((line) => line.trim());

async function start(): Promise<void> {
  phone = await Phone.unpack();
  page = phone.page;
  await giveSoftKeyboard(page);
  await page.goto(app.address);
  await button('Start without an account').tap();
  await page.getByRole('treeitem', { name: 'Getting started' }).waitFor();
}

test('an AI writes, mends words and makes a picture, with a key that stays a secret', async () => {
  await start();
  await button('Settings').tap();
  await button('OpenAI key').tap();
  await page.getByRole('textbox', { name: 'OpenAI key' }).fill(key);
  await button('Save').tap();
  await button('OpenAI key Stored').waitFor();
  await button('Back').tap();
  await button('New page').tap();
  await page.getByRole('toolbar').waitFor();

  // A letter is cut in two, and the text looks like a part of the stream.
  const answer = Buffer.from(pieceOf('Grüße an alle\n') + pieceOf('data: Fridy at eight'));
  // In UTF-8 "ü" is the two bytes 0xc3 0xbc. The cut comes after the first 0xc3, so one piece ends
  // in the middle of the letter and the next begins with 0xbc. An app that decoded each piece by
  // itself would show broken characters.
  const cut = answer.indexOf(0xc3) + 1;
  service.respond = (response) => sendPieces(response, answer.subarray(0, cut), answer.subarray(cut));
  await add('AI writer');
  const prompt = page.getByRole('textbox', { name: 'Ask AI to write something' });
  await prompt.fill('A note to the neighbors');
  expect(await obstacles(page)).toEqual([]);
  await button('Write').tap();
  await button('Keep').waitFor();
  expect(await lines()).toEqual(['Grüße an alle', 'data: Fridy at eight']);

  // A failed rewrite must show the service's own message and still leave the earlier answer to be
  // kept.
  service.respond = (response) => response.writeHead(429).end('{"error":{"message":"Too many words"}}');
  await button('Rewrite').tap();
  await page.getByRole('alert').getByText('Too many words').waitFor();
  await button('Keep').tap();
  expect(await lines()).toEqual(['Grüße an alle', 'data: Fridy at eight']);

  service.respond = (response) => sendPieces(response, pieceOf('data: Friday at eight'));
  // Selects the last line alone. The prompt checked below therefore holds that line, and the
  // greeting above it must stay untouched.
  await page.keyboard.press('Shift+Home');
  await button('Ask AI').tap();
  await button('Fix spelling').tap();
  await page.getByText('Friday').waitFor();
  expect(await obstacles(page)).toEqual([]);
  await button('Replace').tap();
  // The replacement reaches the page a moment after the tap, hence the polling.
  await expect.poll(lines).toEqual(['Grüße an alle', 'data: Friday at eight']);
  expect(service.asked.at(-1)!.body.prompt).toBe('Correct this to standard English:\n\ndata: Fridy at eight');

  // Drawn in the open page, so this has to happen before the phone goes offline.
  const picture = await drawPicture();
  // Making a picture takes two requests: the first is answered with an address, and the second
  // fetches the picture from there.
  service.respond = (response, { path }: Question) =>
    path === '/made.png'
      ? response.writeHead(200, { 'content-type': 'image/png' }).end(picture)
      : response.end(JSON.stringify({ data: [{ url: `${server}made.png` }] }));
  await page.keyboard.press('End');
  await add('Image');
  await page.getByRole('tab', { name: 'Make an image with OpenAI' }).tap();
  await page.getByRole('textbox', { name: 'Describe' }).fill('A van');
  await button('Search').tap();
  await button('A van (1)').waitFor();
  // The keyboard goes, and the sheet comes down.
  await settled(page);
  await button('A van (1)').tap();
  const shown = page.getByRole('article').getByRole('img', { name: 'Image' });
  await shown.waitFor();
  await settled(page);
  // Without a network, a picture that shows after the reload can only come from the device.
  await phone.context.setOffline(true);
  await page.reload();
  await shown.waitFor();

  const asked = service.asked.filter(({ path }) => path.startsWith('/v1/'));
  // As a set, the result doesn't depend on how many requests there were, only on all of them
  // carrying the key.
  expect(new Set(asked.map((question) => question.key))).toEqual(new Set([`Bearer ${key}`]));
  // The address of a picture comes from an answer and could lead anywhere, so the key must not go
  // along.
  expect(
    service.asked.filter(({ path }) => path === '/made.png').map((question) => question.key),
  ).not.toContain(`Bearer ${key}`);
  expect(await filesWith(key)).toEqual([]);
  // The counterpart to the line before: the search does find text that is stored in the clear, so
  // finding no key means something.
  expect((await filesWith('Grüße an alle')).length).toBeGreaterThan(0);
});

test('a build that names no server has no AI in sight', async () => {
  phone = await phoneWriting();
  page = phone.page;
  await page.keyboard.type('words');
  await page.keyboard.press('Shift+Home');
  // Waits until the tools for a selection are there. Counting before that would find no "Ask AI"
  // in any build.
  await button('Select all').waitFor();
  expect(await button('Ask AI').count()).toBe(0);
  await page.keyboard.press('End');
  await button('Add').tap();
  await page
    .getByRole('dialog', { name: 'Add' })
    .getByRole('button', { name: 'Simple table', exact: true })
    .waitFor();
  expect(await button('AI writer').count()).toBe(0);
  await page.getByRole('dialog', { name: 'Add' }).getByRole('button', { name: 'Image', exact: true }).tap();
  await expect.poll(() => page.getByRole('tab').allInnerTexts()).toEqual(['Upload', 'Link', 'Unsplash']);
});

/** Ten by five, all of one colour. */
async function drawPicture(): Promise<Buffer> {
  const address = await page.evaluate(() => {
    const canvas = document.createElement('canvas');
    [canvas.width, canvas.height] = [1000, 500];
    canvas.getContext('2d')!.fillRect(0, 0, 1000, 500);
    return canvas.toDataURL();
  });
  // A data URL has its base64 content after the comma.
  return Buffer.from(address.split(',')[1]!, 'base64');
}

/** What the app has stored in files, its log among them, as far as it holds the text in the clear. */
const filesWith = (text: string): Promise<string[]> =>
  page.evaluate(async (text) => {
    const found: string[] = [];
    // The app goes on writing, and a file that became shorter meanwhile can't be read on.
    const read = async (file: FileSystemFileHandle): Promise<string> => {
      try {
        return await (await file.getFile()).text();
      } catch (error) {
        // Only this error is a reason to read again with a fresh file object. Others end the
        // search, so that it can't pass with files left unread.
        if ((error as Error).name !== 'NotReadableError') throw error;
        return read(file);
      }
    };
    const search = async (folder: FileSystemDirectoryHandle) => {
      for await (const entry of folder.values()) {
        if (entry.kind === 'directory') await search(entry as FileSystemDirectoryHandle);
        else if ((await read(entry as FileSystemFileHandle)).includes(text)) found.push(entry.name);
      }
    };
    // Begins at the root of the origin's private file system and goes down into every folder.
    await search(await navigator.storage.getDirectory());
    return found;
  }, text);
