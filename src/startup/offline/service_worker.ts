/**
 * Keeps the whole app on the device, so that it opens without a network, and leads back to it who taps a notice.
 *
 * Each version has a cache of its own. Its page enters last: a version that has its page is whole, and
 * only a whole one opens. Pages that are already open go on with theirs: every file but index.html is
 * named after its content, so looking in all caches always finds the right one.
 */
interface ExtendableEvent extends Event {
  waitUntil(work: Promise<unknown>): void;
}
interface ToldEvent extends ExtendableEvent {
  readonly data: unknown;
}
interface FetchEvent extends ExtendableEvent {
  readonly request: Request;
  respondWith(answer: Promise<Response>): void;
}
interface NotificationEvent extends ExtendableEvent {
  readonly notification: Notification;
}
interface WindowClient {
  focus(): Promise<unknown>;
  postMessage(message: unknown): void;
}
interface ServiceWorkerScope {
  readonly clients: {
    claim(): Promise<void>;
    /** The one that was looked at last comes first. */
    matchAll(options: { type: 'window'; includeUncontrolled: boolean }): Promise<readonly WindowClient[]>;
    openWindow(address: string): Promise<unknown>;
  };
  readonly registration: ServiceWorkerRegistration;
  skipWaiting(): Promise<void>;
  addEventListener(type: 'install' | 'activate', listener: (event: ExtendableEvent) => void): void;
  addEventListener(type: 'message', listener: (event: ToldEvent) => void): void;
  addEventListener(type: 'fetch', listener: (event: FetchEvent) => void): void;
  addEventListener(type: 'notificationclick', listener: (event: NotificationEvent) => void): void;
}
const worker = self as unknown as ServiceWorkerScope;

type Hashes = Readonly<Record<string, string>>;
/**
 * Written in by the build: every file of the app with the hash of its content. Languages and fonts stand apart,
 * since only those that were chosen are kept.
 */
declare const appFiles: { readonly version: string; readonly hashes: Hashes; readonly chosen: Hashes };
const page = '/index.html';
/** Not a file: the beginnings of the names of those that were chosen. The next version has them under new names. */
const choice = '/assets/chosen';
/** The first releases called theirs `app-…` and may have put in pages that browsers refuse to open. */
const cacheName = `version-${appFiles.version}`;

worker.addEventListener('install', (event) => {
  event.waitUntil(install().then(() => worker.skipWaiting()));
});

worker.addEventListener('activate', (event) => event.waitUntil(worker.clients.claim()));

worker.addEventListener('message', (event) => {
  event.waitUntil(keepChosen(event.data as readonly string[]));
});

worker.addEventListener('fetch', (event) => {
  const { request } = event;
  if (request.method !== 'GET' || new URL(request.url).origin !== location.origin) return;
  event.respondWith(asksForPage(request) ? openPage(event) : answerFile(request));
});

worker.addEventListener('notificationclick', (event) => {
  event.notification.close();
  event.waitUntil(openNotice(event.notification.tag));
});

/** Of several open pages only the one that has the store listens. */
async function openNotice(tappedNotice: string): Promise<void> {
  const pages = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true });
  for (const page of pages) page.postMessage({ tappedNotice });
  await (pages[0]?.focus() ??
    worker.clients.openWindow(`/notifications?${new URLSearchParams({ tapped: tappedNotice })}`));
}

/** An open page reads the one that would open next, to see whether it's another. */
const asksForPage = ({ mode, url }: Request) => mode === 'navigate' || new URL(url).pathname === page;

/**
 * Servers name headers on which an answer may depend; the app's files depend on none. A storage that
 * can't be read counts as empty: the server has everything, too.
 */
const find = (request: Request | string, from?: { cacheName: string }): Promise<Response | undefined> =>
  caches.match(request, { ignoreVary: true, ...from }).catch(() => undefined);

const findPage = () => find(page, { cacheName });

/**
 * The version that opens. A whole one needn't wait until the browser lets it take over: when this one is asked
 * for a file just as it ends, Chromium keeps it for half a minute more. Caches are listed oldest first.
 */
async function newestCache(): Promise<string> {
  if (!worker.registration.waiting) return cacheName;
  const names = await caches.keys().catch(() => []);
  for (const name of names.filter((name) => name.startsWith('version-')).reverse()) {
    if (await find(page, { cacheName: name })) return name;
  }
  return cacheName;
}

/** The same files can be there already: under another service worker, or from before a release was taken back. */
async function install(): Promise<void> {
  if (await findPage()) return;
  const isNew = !(await caches.has(cacheName));
  try {
    await fillCache();
    // The first releases' worker deletes every other cache when a page opens.
    if (!(await findPage())) await fillCache();
  } catch (error) {
    // People's own words may need the room.
    if (isNew) await caches.delete(cacheName);
    throw error;
  }
}

async function fillCache(): Promise<void> {
  const cache = await caches.open(cacheName);
  const fill = async (path: string) => {
    const known = path.startsWith('/assets/') ? await find(path) : undefined;
    await cache.put(path, renew(known ?? (await load(path))));
  };
  const chosen = await readChoice();
  await cache.put(choice, Response.json(chosen));
  const paths = [...Object.keys(appFiles.hashes), ...filesOf(chosen)];
  await Promise.all(paths.filter((path) => path !== page).map(fill));
  await fill(page);
}

/** What this version and those before it were told to keep. */
async function readChoice(): Promise<string[]> {
  const lists = (await caches.keys()).map(
    async (cacheName) => (await find(choice, { cacheName }))?.json() ?? [],
  );
  return [...new Set((await Promise.all(lists)).flat())];
}

const filesOf = (chosen: readonly string[]): string[] =>
  Object.keys(appFiles.chosen).filter((path) => chosen.some((start) => path.startsWith(`/assets/${start}-`)));

async function keepChosen(chosen: readonly string[]): Promise<void> {
  const cache = await caches.open(cacheName);
  await cache.put(choice, Response.json([...new Set([...(await readChoice()), ...chosen])]));
  for (const path of filesOf(chosen)) {
    if (!(await cache.match(path))) await cache.put(path, renew(await load(path)));
  }
}

/** Browsers open no page with an answer that was led elsewhere on its way, as from /index.html to /. */
const renew = ({ body, headers }: Response) => new Response(body, { headers });

/**
 * A file that differs from the one that was built fails the hash. If it is the browser that has kept a
 * wrong one, as from the middle of an upload, the server has the right one by now.
 */
async function load(path: string): Promise<Response> {
  const integrity = (appFiles.hashes[path] ?? appFiles.chosen[path])!;
  const answer = await fetch(path, { integrity }).catch(() => fetch(path, { integrity, cache: 'reload' }));
  if (!answer.ok) throw new Error(`The server answers ${answer.status} for ${path}.`);
  return answer;
}

async function openPage(event: FetchEvent): Promise<Response> {
  const others = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true });
  const newest = { cacheName: await newestCache() };
  const kept = (await find(event.request, newest)) ?? (await find(page, newest));
  if (kept) {
    if (others.length === 0) await deleteOtherVersions().catch(() => {});
    return kept;
  }
  event.waitUntil(fillCache().catch(() => {}));
  return (await pageOfServer()) ?? (await find(page)) ?? Response.error();
}

/** Every server answers / with the page; some know none of the app's other addresses. */
async function pageOfServer(): Promise<Response | undefined> {
  const answer = await fetch('/', { cache: 'no-cache' }).catch(() => undefined);
  return answer?.ok ? renew(answer) : undefined;
}

const answerFile = async (request: Request): Promise<Response> =>
  (await find(request, { cacheName })) ?? (await find(request)) ?? fetch(request);

/** Never one that is on its way: it needs its cache, and this version may be the one to go. */
async function deleteOtherVersions(): Promise<void> {
  const names = await caches.keys();
  // Asked last: a version that begins after this moment isn't among the names.
  const { installing, waiting } = worker.registration;
  if (installing || waiting) return;
  await Promise.all(names.filter((name) => name !== cacheName).map((name) => caches.delete(name)));
}
