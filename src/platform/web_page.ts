import { CapacitorHttp } from '@capacitor/core';
import { isPackaged } from './packaged.ts';

/** What somebody else's server has answered. */
export type WebPage = {
  /** Where the page was found in the end. */
  readonly address: string;
  readonly html: string;
};

/** In milliseconds. */
const longestWait = 5000;
const mostBytes = 1024 * 1024;
const mostRedirects = 5;

/**
 * Reads a page of another site, and throws when there is nothing to read. A browser lets the app read only those
 * that allow it; the packaged app can read all. Nobody is told who asks: no cookies go along, nor from where.
 */
export async function readWebPage(address: string): Promise<WebPage> {
  const stop = new AbortController();
  const isLate = new Promise<never>((_, reject) => {
    stop.signal.addEventListener('abort', () => reject(new Error('The page took too long')));
  });
  const timer = setTimeout(() => stop.abort(), longestWait);
  try {
    return await Promise.race([
      isPackaged() ? readThroughPhone(address) : readInBrowser(address, stop.signal),
      isLate,
    ]);
  } finally {
    clearTimeout(timer);
  }
}

async function readInBrowser(address: string, signal: AbortSignal): Promise<WebPage> {
  const response = await fetch(publicAddress(address), {
    credentials: 'omit',
    referrerPolicy: 'no-referrer',
    headers: { accept: 'text/html' },
    signal,
  });
  const type = pageType(response.status, response.headers.get('content-type'));
  return { address: publicAddress(response.url), html: decode(await firstBytes(response), type) };
}

/** The rest of a long answer isn't even loaded. */
async function firstBytes({ body }: Response): Promise<Uint8Array> {
  const bytes = new Uint8Array(mostBytes);
  let length = 0;
  const reader = body!.getReader();
  while (length < mostBytes) {
    const { done, value } = await reader.read();
    if (done) break;
    bytes.set(value.subarray(0, mostBytes - length), length);
    length += value.length;
  }
  void reader.cancel();
  return bytes.subarray(0, length);
}

/** The phone tells where an answer sends it, so each step on the way is looked at. */
async function readThroughPhone(first: string): Promise<WebPage> {
  let address = publicAddress(first);
  for (let step = 0; step <= mostRedirects; step++) {
    const { status, headers, data } = await CapacitorHttp.get({
      url: address,
      // The phone reads whole answers: the server is asked for the beginning alone.
      headers: { Accept: 'text/html', Range: `bytes=0-${mostBytes - 1}` },
      responseType: 'arraybuffer',
      disableRedirects: true,
      connectTimeout: longestWait,
      readTimeout: longestWait,
    });
    const header = (name: string) =>
      Object.entries(headers).find(([key]) => key.toLowerCase() === name)?.[1] ?? null;
    const next = status >= 300 && status < 400 ? header('location') : null;
    if (next === null) {
      const type = pageType(status, header('content-type'));
      const bytes = Uint8Array.from(atob(String(data)), (byte) => byte.charCodeAt(0));
      return { address, html: decode(bytes.subarray(0, mostBytes), type) };
    }
    address = publicAddress(new URL(next, address).href);
  }
  throw new Error('The page leads from one address to the next');
}

/** The type of an answer that is a page. */
function pageType(status: number, type: string | null): string {
  if (status < 200 || status >= 300) throw new Error(`The page can't be read: ${status}`);
  if (!/^(text\/html|application\/xhtml\+xml)\b/i.test(type ?? '')) throw new Error("This isn't a page");
  return type!;
}

/** The server names the page's letters, or else the page itself does. */
function decode(bytes: Uint8Array, type: string): string {
  const charset = /charset\s*=\s*["']?([\w-]+)/i;
  const [, name] =
    charset.exec(type) ?? charset.exec(new TextDecoder().decode(bytes.subarray(0, 1024))) ?? [];
  try {
    return new TextDecoder(name).decode(bytes);
  } catch {
    return new TextDecoder().decode(bytes);
  }
}

function publicAddress(address: string): string {
  if (!isPublicAddress(address)) throw new Error('Only pages of the public web are read');
  return address;
}

/**
 * Whether an address leads to the public web, as far as its text can tell. A document from elsewhere shall not
 * have the app ask around in the network where somebody sits.
 */
export function isPublicAddress(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { protocol, hostname } = new URL(address);
  const host = hostname.replace(/\.$/, '');
  return (
    /^https?:$/.test(protocol) &&
    (host.startsWith('[') ? !privateIpv6.test(host) : host.includes('.')) &&
    !privateIpv4.test(host) &&
    !/\.(localhost|local|internal|lan|home\.arpa)$/.test(host)
  );
}

const privateIpv4 =
  /^(0|10|127|169\.254|192\.168|172\.(1[6-9]|2\d|3[01])|100\.(6[4-9]|[7-9]\d|1[01]\d|12[0-7]))(\.\d+){1,3}$/;
/** This device, its network, and the addresses that hold an older one. */
const privateIpv6 = /^\[(::|f[cd]|fe[89ab]|64:ff9b:)/;
