import { CapacitorHttp } from '@capacitor/core';
import { fetchOutside, isPublicAddress, outsideLimits } from './fetch_outside.ts';
import { isPackaged } from './packaged.ts';

/** What somebody else's server has answered. */
type WebPage = {
  /** Where the page was found in the end. */
  readonly address: string;
  readonly html: string;
};

const { longest, most } = outsideLimits.page;
const mostRedirects = 5;

/**
 * Reads a page of another site, and throws when there is nothing to read. A browser lets the app read only those
 * that allow it; the packaged app can read all. Nobody is told who asks, and no cookies go along.
 */
export const readWebPage = (address: string): Promise<WebPage> =>
  isPackaged() ? Promise.race([readThroughPhone(address), endOfWait()]) : readInBrowser(address);

async function readInBrowser(asked: string): Promise<WebPage> {
  const found = await fetchOutside(asked, 'page');
  if (!found) throw new Error("The page can't be read");
  const { content, address } = found;
  return webPage(address, content.type, new Uint8Array(await content.arrayBuffer()));
}

/** The phone tells where an answer sends it, so each step on the way is looked at. */
async function readThroughPhone(first: string): Promise<WebPage> {
  let address = publicAddress(first);
  for (let step = 0; step <= mostRedirects; step++) {
    const { status, headers, data } = await CapacitorHttp.get({
      url: address,
      // The phone reads whole answers: the server is asked for the beginning alone.
      headers: { Accept: 'text/html', Range: `bytes=0-${most - 1}` },
      responseType: 'arraybuffer',
      disableRedirects: true,
      connectTimeout: longest,
      readTimeout: longest,
    });
    const header = (name: string) =>
      Object.entries(headers).find(([key]) => key.toLowerCase() === name)?.[1] ?? '';
    if (status >= 200 && status < 300) {
      const bytes = Uint8Array.from(atob(String(data)), (byte) => byte.charCodeAt(0));
      return webPage(address, header('content-type'), bytes.subarray(0, most));
    }
    if (status >= 400 || !header('location')) throw new Error(`The page can't be read: ${status}`);
    address = publicAddress(new URL(header('location'), address).href);
  }
  throw new Error('The page leads from one address to the next');
}

const endOfWait = () =>
  new Promise<never>((_, reject) => {
    setTimeout(() => reject(new Error('The page took too long')), longest);
  });

/** The server names the page's alphabet, or else the page itself does. */
function webPage(address: string, type: string, bytes: Uint8Array): WebPage {
  if (!/^(text\/html|application\/xhtml\+xml)\b/i.test(type)) throw new Error("This isn't a page");
  const start = new TextDecoder().decode(bytes.subarray(0, 1024));
  const [, alphabet] = /charset\s*=\s*["']?([\w-]+)/i.exec(type + start) ?? [];
  return { address, html: decoderOf(alphabet).decode(bytes) };
}

function decoderOf(alphabet: string | undefined): TextDecoder {
  try {
    return new TextDecoder(alphabet);
  } catch {
    return new TextDecoder();
  }
}

function publicAddress(address: string): string {
  if (!isPublicAddress(address)) throw new Error('Only pages of the public web are read');
  return address;
}
