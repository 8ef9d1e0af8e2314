/*
 * Pastes and copies pictures with a real canvas, real blobs and the real picture store, then looks
 * at the blocks, at the store and at the message bar. Most tests build a state with `editorWith`,
 * run `pasteContent` on it and compare what the page holds. The message bar is shared by the
 * tests, and several expect it to be empty, so a test that leaves a message there has to dismiss
 * it.
 */
import { expect, test } from 'vitest';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { caretAt, position } from '~/editor/core/selection.ts';
import { undoCommand } from '~/editor/core/undo_commands.ts';
import { readStoredPicture, storePicture } from '~/platform/pictures/picture_store.ts';
import { currentMessage, dismissMessage } from '~/ui_kit/message_bar/messages.ts';
import { editorWith } from '../testing/check_edit.ts';
import { block, table } from '../testing/stored_blocks.ts';
import { wholeCopy } from './complete_copy.ts';
import { copiedContent } from './copy_selection.ts';
import { pasteContent } from './paste_content.ts';

const line = block('paragraph', 'a');
/**
 * A stored picture gets a name that can't be foretold, so tests compare its form.
 */
const own = expect.stringMatching(/^images\/.*\.png$/);
const fromTheWeb = 'https://x.de/a.png';
const copied = `<meta charset="utf-8"><img src="${fromTheWeb}">`;

const imageIn = (state: EditorState, path: number[]) => state.getNodeAtPath(path)?.attributes;

/**
 * Three dots wide is the least that passes: `storePictures` drops a picture whose longer side is
 * under 3.
 */
function drawPicture(): Promise<Blob> {
  const canvas = new OffscreenCanvas(3, 2);
  canvas.getContext('2d')!.fillRect(0, 0, 3, 2);
  return canvas.convertToBlob();
}
async function asAddress(picture: Blob): Promise<string> {
  const bytes = new Uint8Array(await picture.arrayBuffer());
  // Every byte becomes an argument of its own, which works for a tiny picture but would exceed the
  // engine's limit for a large one.
  return `data:image/png;base64,${btoa(String.fromCharCode(...bytes))}`;
}
const noPicture = async () => new Blob(['<svg/>'], { type: 'image/svg+xml' });

// `urls` lists the addresses of the images expected at the top level after the paste, in order.
// The picture itself always comes along, so text and HTML decide whether it is used.
test.each([
  { what: 'a picture alone is stored', picture: drawPicture, text: '', html: '', urls: [own] },
  {
    what: 'so is one that was copied from a page',
    picture: drawPicture,
    text: '',
    html: copied,
    urls: [own],
  },
  {
    what: 'and one that has an address of the other program besides',
    picture: drawPicture,
    text: '',
    html: '<img src="file:///C:/clip_image001.png">',
    urls: [own],
  },
  { what: 'words count more than how they look', picture: drawPicture, text: 'b', html: '', urls: [] },
  {
    what: 'pictures among words stay on the web',
    picture: drawPicture,
    text: 'b',
    html: `b${copied}<p>c`,
    urls: [fromTheWeb],
  },
  {
    what: 'what can’t be stored stays on the web',
    picture: noPicture,
    text: '',
    html: copied,
    urls: [fromTheWeb],
  },
])('$what', async ({ picture, text, html, urls }) => {
  const state = editorWith([line], caretAt([0], 1));
  await pasteContent(state, { text, html, pictures: [await picture()] });
  const images = state.document.root.children.filter(({ type }) => type === 'image');
  expect(images.map(({ attributes }) => attributes.url)).toEqual(urls);
  for (const { attributes } of images) {
    const stored = await readStoredPicture(String(attributes.url));
    // The store must know a picture exactly when its address isn't the one on the web.
    expect(stored !== undefined).toBe(attributes.url !== fromTheWeb);
  }
  // This holds for the refused SVG, too: its address on the web serves instead, so there is
  // nothing to tell.
  expect(currentMessage()).toBeUndefined();
  // One undo has to take back the whole paste, image included.
  undoCommand.handler(state);
  expect(state.document.toJson().document.children).toEqual([line]);
});

test.each([
  ['the page holds itself', asAddress],
  ['the browser holds for this page, as Safari does', async (picture: Blob) => URL.createObjectURL(picture)],
])('a picture that %s is stored, and stands below its words, also in a cell', async (_, addressOf) => {
  const address = await addressOf(await drawPicture());
  const content = { text: 'b', html: `<p>b<img src="${address}" alt="A cup"></p>` };
  const state = editorWith([line, table(['c'])], caretAt([0], 1));
  const imageAt = (path: number[]) => state.getNodeAtPath(path)?.attributes.url;
  await pasteContent(state, content);
  expect(state.getNodeAtPath([0])?.delta?.toPlainText()).toBe('ab');
  expect(imageAt([1])).toEqual(own);
  // The first paste put the image at 1 and so moved the table from 1 to 2. The path leads to the
  // first line of its first cell, and the second image is expected right after that line, at [2,
  // 0, 1].
  state.selection = caretAt([2, 0, 0], 1);
  await pasteContent(state, content);
  expect(state.getNodeAtPath([2, 0, 0])?.delta?.toPlainText()).toBe('cb');
  expect(imageAt([2, 0, 1])).toEqual(own);
  expect(await readStoredPicture(String(imageAt([1])))).toBeDefined();
});

// A page can't fetch a blob address of another origin, so `heldByBrowser` answers null and the
// block gets the address for a lost picture. No picture comes with the content, otherwise the
// block would be left out.
test.each(['file:///C:/clip_image001.png', 'blob:https://x.de/37a2'])(
  'where a picture stood that only others have, %s, the page says that it is missing',
  async (source) => {
    const state = editorWith([line], caretAt([0], 1));
    await pasteContent(state, { text: 'b', html: `<p>b<img src="${source}" alt="A cup"></p>` });
    const [words, picture] = state.document.root.children;
    expect([words?.delta?.toPlainText(), picture?.attributes.url]).toEqual(['ab', 'about:invalid']);
    expect(currentMessage()).toBeUndefined();
  },
);

// The copy isn't passed through `wholeCopy`, so its HTML names the stored picture, and the paste
// must keep that very address without adding a width.
test('the app’s own pictures are copied as they are', async () => {
  const url = await storePicture(await drawPicture(), 'png');
  const picture = { type: 'image', data: { url } };
  const content = copiedContent(
    editorWith([line, picture], { start: position([0], 0), end: position([1], 0) }),
  );
  const state = editorWith([block('paragraph', '')], caretAt([0]));
  await pasteContent(state, content!);
  expect(state.document.toJson().document.children).toEqual([line, picture]);
});

test('on another device the pictures come from the copy, with the looks that they had', async () => {
  const url = await storePicture(await drawPicture(), 'png');
  const picture = { type: 'image', data: { url, width: 200, align: 'right' } };
  const from = editorWith([line, picture], { start: position([0], 0), end: position([1], 1) });
  const whole = await wholeCopy(from, copiedContent(from)!);
  const elsewhere = `images/${crypto.randomUUID()}.png`;
  const state = editorWith([block('paragraph', '')], caretAt([0]));
  // A name that this store doesn't have stands in for another device. The picture then has to come
  // from the data that `wholeCopy` put into the HTML, while width and alignment come from the
  // block.
  await pasteContent(state, { ...whole!, html: whole!.html!.replaceAll(url, elsewhere) });
  expect(state.document.root.children.map(({ type }) => type)).toEqual(['paragraph', 'image']);
  expect(imageIn(state, [1])).toMatchObject({ url: own, width: 200, align: 'right' });
  // `own` would match the made-up name as well, so this line proves that the picture was stored
  // anew.
  expect(imageIn(state, [1])?.url).not.toBe(elsewhere);
});

test('photos that are too much for a clipboard come smaller, and all of them', async () => {
  const canvas = new OffscreenCanvas(2000, 1500);
  const context = canvas.getContext('2d')!;
  const noise = context.createImageData(canvas.width, canvas.height);
  // Random colours hardly compress: 2000 × 1500 dots with three random bytes each make about nine
  // million bytes a photo. An even surface would shrink to almost nothing and never reach the
  // limit.
  for (let at = 0; at < noise.data.length; at += 4) {
    noise.data.set([Math.random() * 256, Math.random() * 256, Math.random() * 256, 255], at);
  }
  context.putImageData(noise, 0, 0);
  const photo = await canvas.convertToBlob();
  const names = await Promise.all([1, 2, 3].map(() => storePicture(photo, 'png')));
  const photos = names.map((url) => ({ type: 'image', data: { url } }));
  const from = editorWith(photos, { start: position([0], 0), end: position([2], 1) });
  const { html } = (await wholeCopy(from, copiedContent(from)!))!;
  const found = html!.match(/src="data:image[^"]+/g)!;
  expect(found).toHaveLength(3);
  // Base64 writes four characters for three bytes, so photos of unchanged size would come out a
  // third longer than this bound.
  expect(found.join('').length).toBeLessThan(photo.size * 3);
  expect(currentMessage()).toBeUndefined();
});

test('what takes long to come says so, and nobody waits for it', async () => {
  const state = editorWith([line], caretAt([0], 1));
  const picture = await drawPicture();
  // The bytes are read before `arrayBuffer` is replaced; afterwards the call would wait for
  // `come`.
  const bytes = await picture.arrayBuffer();
  let come = (_: ArrayBuffer) => {};
  picture.arrayBuffer = () => new Promise((resolve) => (come = resolve));
  const pasted = pasteContent(state, { text: '', pictures: [picture] });
  // Waiting for the message also gives the paste time to ask for the bytes. Until it does, `come`
  // is an empty function, and calling it would leave `pasted` pending for good.
  await expect.poll(() => currentMessage()?.text).toContain('Loading');
  come(bytes);
  await pasted;
  expect(currentMessage()).toBeUndefined();
  expect(state.getNodeAtPath([1])?.type).toBe('image');
});

test('who pastes what is no picture is told, and the page stays as it is', async () => {
  const state = editorWith([line], caretAt([0], 1));
  // Unlike the SVG in the table above, this one has no address on the web to fall back on, so the
  // refusal is shown.
  await pasteContent(state, { text: '', pictures: [await noPicture()] });
  expect(state.document.toJson().document.children).toEqual([line]);
  const told = currentMessage();
  expect(told?.text).toContain('Only PNG');
  // Left standing, the message would break tests that expect none.
  dismissMessage(told!);
});
