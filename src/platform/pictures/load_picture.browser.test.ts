/*
 * Runs loadPicture together with the kept copies in a real browser, with only fetch, the clock and
 * the account's access replaced. Copies outlive a reset of the services, which is how one test can
 * change accounts and look again. They would outlive a test as well, so each address is made
 * unique.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { services } from '~/base/services.ts';
import { findKeptPicture, forgetKeptPictures, keepPicture } from './kept_pictures.ts';
import { loadPicture } from './load_picture.ts';
import { pictureAccessKey } from './picture_access.ts';

afterEach(async () => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  await services.reset();
});

const day = 24 * 60 * 60 * 1000;
const picture = () => new Blob(['picture'], { type: 'image/png' });
const accessOf = (account: string) => async () => ({ account, headers: { Authorization: 'Bearer secret' } });
const addressOf = (name: string | number) => `https://files.example/${crypto.randomUUID()}/${name}.png`;

test('people’s own pictures are asked for with their token, which no redirect carries on, and then kept', async () => {
  services.register(pictureAccessKey, () => accessOf('Ann'));
  const fetched = vi.spyOn(window, 'fetch').mockResolvedValue(new Response(picture()));
  const address = addressOf('own');
  expect(await loadPicture(address)).toBeInstanceOf(Blob);
  expect(fetched).toHaveBeenCalledWith(
    address,
    expect.objectContaining({
      headers: { Authorization: 'Bearer secret' },
      redirect: 'error',
      referrerPolicy: 'no-referrer',
    }),
  );
  // loadPicture returns without waiting for the copy to be stored, so the test polls before it
  // loads again and expects no second fetch.
  await expect.poll(() => findKeptPicture(address)).toBeDefined();
  await loadPicture(address);
  expect(fetched).toHaveBeenCalledOnce();
});

test('what an account has fetched is found by no other one, and by nobody after a log-out', async () => {
  const address = addressOf('hers');
  const signIn = async (account?: string) => {
    await services.reset();
    if (account) services.register(pictureAccessKey, () => accessOf(account));
  };
  await signIn('Ann');
  await keepPicture(address, picture());
  await signIn('Ben');
  expect(await findKeptPicture(address)).toBeUndefined();
  await signIn();
  expect(await findKeptPicture(address)).toBeUndefined();
  await signIn('Ann');
  expect(await findKeptPicture(address)).toBeDefined();
  // One millisecond earlier, so that the request clearly began before the copies were cleared,
  // even if both fall within the same tick.
  const askedAt = Date.now() - 1;
  await forgetKeptPictures();
  expect(await findKeptPicture(address)).toBeUndefined();
  // This one was under way meanwhile.
  await keepPicture(address, picture(), askedAt);
  expect(await findKeptPicture(address)).toBeUndefined();
});

// With no account registered, a private address gives undefined. A public one that can't be
// fetched would be handed back for the browser to load.
test.each(['http://192.168.1.1/a.png', 'http://localhost:8000/a.png'])(
  '%s isn’t asked for, as it lies in the person’s own network',
  async (address) => {
    expect(await loadPicture(address)).toBeUndefined();
  },
);

// The 404 carries a real image type, so only its status rules it out; the page answers with
// success and fails by its type.
test.each([
  ['an error', () => new Response(picture(), { status: 404 })],
  ['a page', () => new Response('<h1>Sign in', { headers: { 'Content-Type': 'text/html' } })],
])('%s is never taken for the picture', async (_, answer) => {
  services.register(pictureAccessKey, () => accessOf('Ann'));
  vi.spyOn(window, 'fetch').mockResolvedValue(answer());
  const address = addressOf('gone');
  expect(await loadPicture(address)).toBeUndefined();
  expect(await findKeptPicture(address)).toBeUndefined();
});

test('the latest 200 pictures are kept, for 30 days, and none with an endless address', async () => {
  // Only the date is faked: timers keep running, so the storage's own waiting isn't held up.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() });
  const addresses = Array.from({ length: 201 }, (_, index) => addressOf(index));
  for (const address of addresses) {
    // A distinct time for each copy makes it certain which is the oldest: the 201st pushes out
    // index 0 and leaves index 1.
    vi.setSystemTime(Date.now() + 1);
    await keepPicture(address, picture());
  }
  expect(await findKeptPicture(addresses[0]!)).toBeUndefined();
  expect(await findKeptPicture(addresses[1]!)).toBeDefined();
  const endless = addressOf('a'.repeat(3000));
  await keepPicture(endless, picture());
  expect(await findKeptPicture(endless)).toBeUndefined();
  // The newest copy is now exactly 30 days old, so that age already counts as expired.
  vi.setSystemTime(Date.now() + 30 * day);
  expect(await findKeptPicture(addresses[200]!)).toBeUndefined();
});
