const accessKey: string = import.meta.env.VITE_STOCK_PHOTO_KEY ?? '';
const server: string = import.meta.env.VITE_STOCK_PHOTO_URL ?? 'https://api.unsplash.com/';

/** The service answers only to a build that has a key of its own. */
export const hasStockPhotos = accessKey !== '';

interface StockPhoto {
  readonly id: string;
  /** A small picture, to choose by. */
  readonly thumb: string;
  /** The one to use. */
  readonly regular: string;
  readonly author: string;
}

/** In milliseconds. */
const longestWait = 15_000;

/** Photos that fit the words, or any without words. Throws when the service gives no answer that can be read. */
export async function requestRandomPhotos(query: string): Promise<readonly StockPhoto[]> {
  const address = new URL('photos/random', server.replace(/\/*$/, '/'));
  if (query) address.searchParams.set('query', query);
  address.searchParams.set('orientation', 'landscape');
  address.searchParams.set('count', '18');
  const answer = await fetch(address, {
    headers: { 'Accept-Version': 'v1', Accept: 'application/json', Authorization: `Client-ID ${accessKey}` },
    credentials: 'omit',
    referrerPolicy: 'no-referrer',
    signal: AbortSignal.timeout(longestWait),
  });
  // That is how the service says that it has found nothing.
  if (answer.status === 404) return [];
  if (!answer.ok) throw new Error(`The photo service answers ${answer.status}`);
  return photosFrom(await answer.json());
}

/** What isn't a photo with an address of the web is left out. */
function photosFrom(json: unknown): readonly StockPhoto[] {
  if (!Array.isArray(json)) throw new TypeError('Photos must be a list');
  return json.flatMap((photo) => {
    const { thumb, regular } = photo?.urls ?? {};
    const { username, name, email, id } = photo?.user ?? {};
    if (![thumb, regular].every((url) => typeof url === 'string' && /^https?:\/\//.test(url))) return [];
    const author = [username, name, email, id].find((text) => typeof text === 'string' && text) ?? '';
    return [{ id: String(photo.id ?? regular), thumb, regular, author }];
  });
}
