import { afterEach, expect, test } from 'vitest';
import { readStoredPicture } from '~/platform/pictures/picture_store.ts';
import { showInTest } from '../stack/show_in_test.tsx';
import { addPicture } from './add_picture.ts';
import { Picture } from './picture.tsx';

let close = () => {};
// The arrow reads the variable after each test, so it calls what that test has put there; passing
// the variable itself would fix the empty function for good.
afterEach(() => close());

async function drawPicture(type = 'image/png', width = 4, height = 2): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext('2d')!.fillRect(0, 0, width, height);
  return canvas.convertToBlob({ type });
}

/** Bytes behind a picture's end change nothing of it. */
const padded = async (size: number) => {
  const picture = await drawPicture();
  // The size must be at least that of the drawn picture, since a negative length makes the array
  // throw.
  return new Blob([picture, new Uint8Array(size - picture.size)]);
};

const tenMegabytes = 10 * 1024 * 1024;

test.each([
  ['image/png', 'png'],
  ['image/jpeg', 'jpg'],
  ['image/webp', 'webp'],
])('takes %s and keeps it whole', async (type, ending) => {
  const picture = await drawPicture(type);
  // Name and type both claim a text, so the ending and the stored type can only come from the
  // first bytes.
  const added = await addPicture(new File([picture], 'holiday.txt', { type: 'text/plain' }));
  expect(added).toMatchObject({ kind: 'success', value: { width: 4, height: 2 } });
  const { name } = (added as Extract<typeof added, { kind: 'success' }>).value;
  expect(name).toMatch(new RegExp(`^images/.*\\.${ending}$`));
  const stored = await readStoredPicture(name);
  expect(stored!.type).toBe(type);
  expect(await stored!.bytes()).toEqual(await picture.bytes());
});

test('takes ten megabytes and not a byte more', async () => {
  expect((await addPicture(await padded(tenMegabytes))).kind).toBe('success');
  expect(await addPicture(await padded(tenMegabytes + 1))).toMatchObject({
    failure: expect.stringContaining('larger than 10 MB'),
  });
});

// The picture cut short still has its PNG signature and is refused only when it fails to decode.
// The others already fail at the signature.
test.each([
  ['a renamed text', () => new Blob(['hello'], { type: 'image/png' })],
  ['a drawing that could run scripts', () => new Blob(['<svg xmlns="http://www.w3.org/2000/svg"/>'])],
  ['a picture cut short', async () => (await drawPicture()).slice(0, 30)],
  ['nothing', () => new Blob()],
])('refuses %s', async (_, make) => {
  expect(await addPicture(await make())).toMatchObject({ failure: expect.stringContaining('Only PNG') });
});

// The last source is shaped like a stored name, but its identifier is new, so no picture can be
// stored under it.
test.each([
  '/etc/passwd',
  'file:///etc/passwd',
  'javascript:alert(1)',
  'data:image/png;base64,iVBORw0KGgo=',
  'images/../../secret.png',
  `images/${crypto.randomUUID()}.png`,
])('shows a stand-in for %s and asks nobody for it', async (source) => {
  close = showInTest(<Picture source={source} missing="nothing here" />);
  await expect.poll(() => document.body.textContent).toContain('nothing here');
  expect(document.querySelector('img')).toBeNull();
});

test('what the network kept back is asked for again when the device is back in it', async () => {
  const source = `https://pictures.example/${crypto.randomUUID()}.png`;
  const asked: string[] = [];
  const watch = new MutationObserver(() => {
    const image = document.querySelector('img');
    if (image) asked.push(image.src);
  });
  watch.observe(document.body, { childList: true, subtree: true });
  close = showInTest(<Picture source={source} missing="nothing here" />);
  await expect.poll(() => document.body.textContent).toContain('nothing here');
  // Without this the address from the first attempt would satisfy the poll below at once.
  asked.length = 0;
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => asked).toContain(source);
  watch.disconnect();
});
