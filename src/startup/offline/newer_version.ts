/** For all that should take a moment. Only loading a newer version takes as long as it takes. */
const patience = 10_000;

/**
 * Looks for a newer version of the app than the one that is open, and loads it. Says whether there is
 * one: opening the page again then brings it.
 */
export async function loadNewerVersion(): Promise<boolean> {
  const registration = await navigator.serviceWorker?.getRegistration().catch(() => undefined);
  // Without a whole version on the device, the server's opens.
  if (registration?.active) await activated(await nextVersion(registration));
  return opensAnother();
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
  try {
    const answer = await fetch('/index.html', { cache: 'no-cache', signal: AbortSignal.timeout(patience) });
    const next = new DOMParser().parseFromString(await answer.text(), 'text/html');
    return answer.ok && programs(next) !== '' && programs(next) !== programs(document);
  } catch {
    return false;
  }
}

const programs = (page: Document): string =>
  Array.from(page.querySelectorAll('meta[name=core-program], script[type=module][src^="/"]'), (element) =>
    element.getAttribute(element.localName === 'meta' ? 'content' : 'src'),
  ).join();
