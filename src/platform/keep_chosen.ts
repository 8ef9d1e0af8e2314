/**
 * Has the service worker keep a language or font that was chosen, in each later version, too. They are named by the
 * beginning of their files' names, such as "language-de-DE".
 */
export async function keepChosen(files: readonly string[]): Promise<void> {
  // Where nothing keeps the app offline, this one never comes.
  const registration = await navigator.serviceWorker?.ready;
  registration?.active?.postMessage(files);
}
