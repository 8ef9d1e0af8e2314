/** For all that should take a moment. Only loading a newer version takes as long as it takes. */
const patience = 10_000;

/** The address of the script that failed to load last. Firefox never requests it again while the page is open. */
let missed: string | undefined;
const failures = new WeakSet<object>();
globalThis.window?.addEventListener('vite:preloadError', ({ payload }) => {
  failures.add(payload);
  missed = /https?:\S+/.exec(payload.message)?.[0];
});

/** Whether an error means that a script of the app failed to load. */
export const isMissedProgram = (error: unknown): boolean => failures.has(error as object);

/** Whether a reload helps: it brings a newer version, which is loaded first, or the script that failed to load. */
export async function reopeningHelps(): Promise<boolean> {
  const registration = await navigator.serviceWorker?.getRegistration().catch(() => undefined);
  // Without a whole version on the device, the server's opens.
  if (registration?.active) await activated(await nextVersion(registration));
  return (await opensAnother()) || (missed !== undefined && (await answer(missed)) !== undefined);
}

/**
 * Without a network there is none. One that the browser keeps waiting opens all the same, and may be the one
 * that is open.
 */
const nextVersion = async (registration: ServiceWorkerRegistration): Promise<ServiceWorker | null> => {
  if (!registration.installing) {
    const silence = new Promise((resolve) => setTimeout(resolve, patience));
    await Promise.race([registration.update().catch(() => {}), silence]);
  }
  return registration.installing;
};

/** Until then the first releases' worker answers with its own page. One that fails becomes redundant. */
const activated = (version: ServiceWorker | null): Promise<void> =>
  new Promise((resolve) => {
    const look = () => {
      if (!version || version.state === 'activated' || version.state === 'redundant') resolve();
      // It waits for the former one to finish what it is answering.
      else if (version.state === 'installed') setTimeout(resolve, patience);
    };
    version?.addEventListener('statechange', look);
    look();
  });

/** Each version's page names other programs: their names change with everything that they load. */
async function opensAnother(): Promise<boolean> {
  const next = new DOMParser().parseFromString((await answer('/index.html')) ?? '', 'text/html');
  return programs(next) !== '' && programs(next) !== programs(document);
}

/** Whether a reload would succeed. Offline that needs a version on the device. */
export const canReopen = async (): Promise<boolean> => (await answer('/index.html')) !== undefined;

async function answer(address: string): Promise<string | undefined> {
  try {
    const answer = await fetch(address, { cache: 'no-cache', signal: AbortSignal.timeout(patience) });
    return answer.ok ? await answer.text() : undefined;
  } catch {
    return undefined;
  }
}

const programs = (page: Document): string =>
  Array.from(page.querySelectorAll('meta[name=core-program], script[type=module][src^="/"]'), (element) =>
    element.getAttribute(element.localName === 'meta' ? 'content' : 'src'),
  ).join();

/** Reloads the page, twice if need be: a reload can get lost while one service worker replaces another. */
export function reopen(): void {
  location.reload();
  setTimeout(() => location.reload(), 2 * patience);
}
