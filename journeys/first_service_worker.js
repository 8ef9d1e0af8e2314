/**
 * The service worker of the first releases, which phones still have: it can't be changed, only followed
 * by a better one. It keeps what hosts have led elsewhere, and deletes versions that are on their way.
 */
{
  const worker = self;
  const cacheName = `app-${appFiles.version}`;
  const page = '/index.html';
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

  async function fillCache() {
    const cache = await caches.open(cacheName);
    const fill = async ([path, integrity]) => {
      // An asset that any older cache holds is copied over instead of fetched; everything else is
      // fetched past the HTTP cache's unchecked copies and must match its hash, or the fetch
      // fails.
      const known = path.startsWith('/assets/') ? await caches.match(path, anyHeaders) : undefined;
      await cache.put(path, known ?? (await fetch(path, { integrity, cache: 'no-cache' })));
    };
    try {
      await Promise.all(Object.entries(appFiles.hashes).map(fill));
    } catch (error) {
      // One failed file rejects the whole filling. The half-filled cache goes, and the error is
      // thrown on so that the install fails too.
      await caches.delete(cacheName);
      throw error;
    }
  }

  async function openPage(request) {
    // Counts windows that this worker doesn't control yet as well, since those may still run on
    // the files of another version.
    const others = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true });
    if (others.length === 0) await deleteOtherVersions();
    const cache = await caches.open(cacheName);
    return (
      (await cache.match(request, anyHeaders)) ?? (await cache.match(page, anyHeaders)) ?? fetch(request)
    );
  }

  // Looks through every cache, not just this version's, so that a window opened under another
  // version still finds its files.
  const answerFile = async (request) => (await caches.match(request, anyHeaders)) ?? fetch(request);

  async function deleteOtherVersions() {
    const names = await caches.keys();
    await Promise.all(names.filter((name) => name !== cacheName).map((name) => caches.delete(name)));
  }
}
