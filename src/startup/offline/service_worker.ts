/**
 * Keeps the whole app on the device, so that it opens without a network.
 *
 * Each version has a cache of its own, which is filled completely or not at all. A page that opens
 * gets the newest complete version. Pages that are already open go on with theirs: every file but
 * index.html is named after its content, so looking in all caches always finds the right one.
 */
interface ExtendableEvent extends Event {
  waitUntil(work: Promise<unknown>): void;
}
interface FetchEvent extends ExtendableEvent {
  readonly request: Request;
  respondWith(answer: Promise<Response>): void;
}
interface ServiceWorkerScope {
  readonly clients: {
    claim(): Promise<void>;
    matchAll(options: { type: 'window'; includeUncontrolled: boolean }): Promise<readonly unknown[]>;
  };
  skipWaiting(): Promise<void>;
  addEventListener(type: 'install' | 'activate', listener: (event: ExtendableEvent) => void): void;
  addEventListener(type: 'fetch', listener: (event: FetchEvent) => void): void;
}
const worker = self as unknown as ServiceWorkerScope;

/** Written in by the build: every file of the app with the hash of its content. */
declare const appFiles: { readonly version: string; readonly hashes: Readonly<Record<string, string>> };
const cacheName = `app-${appFiles.version}`;
const page = '/index.html';
/** Servers name headers on which an answer may depend; the app's files depend on none. */
const anyHeaders = { ignoreVary: true };

worker.addEventListener('install', (event) => {
  event.waitUntil(fillCache().then(() => worker.skipWaiting()));
});

worker.addEventListener('activate', (event) => event.waitUntil(worker.clients.claim()));

worker.addEventListener('fetch', (event) => {
  const { request } = event;
  if (request.method !== 'GET' || new URL(request.url).origin !== location.origin) return;
  event.respondWith(request.mode === 'navigate' ? openPage(request) : answerFile(request));
});

/** A file that differs from the one that was built fails the hash, as when a new version is just being uploaded. */
async function fillCache(): Promise<void> {
  const cache = await caches.open(cacheName);
  const fill = async ([path, integrity]: [string, string]) => {
    const known = path.startsWith('/assets/') ? await caches.match(path, anyHeaders) : undefined;
    await cache.put(path, known ?? (await fetch(path, { integrity, cache: 'no-cache' })));
  };
  try {
    await Promise.all(Object.entries(appFiles.hashes).map(fill));
  } catch (error) {
    await caches.delete(cacheName);
    throw error;
  }
}

async function openPage(request: Request): Promise<Response> {
  const others = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true });
  if (others.length === 0) await deleteOtherVersions();
  const cache = await caches.open(cacheName);
  return (await cache.match(request, anyHeaders)) ?? (await cache.match(page, anyHeaders)) ?? fetch(request);
}

const answerFile = async (request: Request): Promise<Response> =>
  (await caches.match(request, anyHeaders)) ?? fetch(request);

async function deleteOtherVersions(): Promise<void> {
  const names = await caches.keys();
  await Promise.all(names.filter((name) => name !== cacheName).map((name) => caches.delete(name)));
}
