/*
 * Runs the stock photo panel in a browser page, together with the search and the client below it;
 * only window.fetch is replaced, by a mock that answers with one photo unless a test says
 * otherwise. The tests wait for buttons by their text, as searches end later than the taps that
 * start them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { StockPhotoPanel } from './stock_photo_panel.tsx';

/**
 * The empty username is passed over and the name is taken, so the caption reads "by Ida Lund".
 */
const photo = {
  id: 'a',
  urls: { thumb: 'https://photos.example/small', regular: 'https://photos.example/large' },
  user: { username: '', name: 'Ida Lund' },
};
/**
 * Makes a new Response for each call, because the body of one can be read only once.
 */
const answer = (json: unknown, status = 200) => new Response(JSON.stringify(json), { status });

const picked = vi.fn();
const service = vi.fn<(address: URL, options: RequestInit) => Promise<Response>>();
let close: () => void;
beforeEach(() => {
  vi.spyOn(window, 'fetch').mockImplementation(service as unknown as typeof fetch);
  // The reset also drops answers that an earlier test had queued but not used.
  service.mockReset().mockImplementation(async () => answer([photo]));
  picked.mockReset();
});
afterEach(() => {
  close();
  vi.restoreAllMocks();
});

async function button(name: string): Promise<HTMLButtonElement> {
  const find = () => [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name);
  await expect.poll(find).toBeDefined();
  return find()!;
}

test('photos come by chance, then by a word, and a tap takes one', async () => {
  close = showInTest(<StockPhotoPanel onPicked={picked} />);
  await button('by Ida Lund');
  const field = document.querySelector('input')!;
  field.focus();
  // Types as a person would, with input events, so that the field's state follows. The spaces
  // around the word are trimmed before the search.
  document.execCommand('insertText', false, ' sea ');
  (await button('Search')).click();
  await expect.poll(() => service.mock.calls).toHaveLength(2);
  const asked = service.mock.calls.map(([address]) => Object.fromEntries(address.searchParams));
  const always = { orientation: 'landscape', count: '18' };
  expect(asked).toEqual([always, { query: 'sea', ...always }]);
  (await button('by Ida Lund')).click();
  expect(picked).toHaveBeenCalledWith(photo.urls.regular);
});

// Only the first search gets the row's answer. Trying again reaches the usual one, so the photo
// must appear.
test.each<[string, () => Promise<Response>, string]>([
  ['there are none', async () => answer([]), 'No images found'],
  ['none fit the word', async () => answer({ errors: [] }, 404), 'No images found'],
  ['the service refuses', async () => answer({ errors: [] }, 403), 'could not be loaded'],
  ['the answer is no list of photos', async () => answer({}), 'could not be loaded'],
  [
    'none can lead out of the web',
    async () => answer([{ urls: { thumb: 'data:,', regular: 'file:///a' } }]),
    'No',
  ],
])('says so when %s, and tries again', async (_, respond, told) => {
  service.mockImplementationOnce(respond);
  close = showInTest(<StockPhotoPanel onPicked={picked} />);
  await expect.poll(() => document.querySelector('[role=status]')?.textContent).toContain(told);
  (await button('Try again')).click();
  await button('by Ida Lund');
});

test('gives up a service that never answers', async () => {
  const wait = new AbortController();
  // Puts the client's time limit in the test's hands, so that nobody waits fifteen seconds. The
  // mocked fetch has to reject on abort by itself, as the real one does.
  vi.spyOn(AbortSignal, 'timeout').mockReturnValue(wait.signal);
  service.mockImplementationOnce(
    (_, { signal }) =>
      new Promise((_, reject) => signal!.addEventListener('abort', () => reject(signal!.reason))),
  );
  close = showInTest(<StockPhotoPanel onPicked={picked} />);
  await expect.poll(() => document.querySelector('[role=progressbar]')).not.toBeNull();
  wait.abort();
  await button('Try again');
});
