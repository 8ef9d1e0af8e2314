/**
 * Has the service worker keep the languages and fonts that were chosen, in each later version, too. They are named
 * by the beginning of their files' names, such as "language-de-DE"; what isn't named any more goes with its version.
 */
export async function keepChosen(files: readonly string[]): Promise<void> {
  // Where nothing keeps the app offline, this one never comes.
  const registration = await navigator.serviceWorker?.ready;
  registration?.active?.postMessage(files);
}
