/** How long this tab's history was with the first sign-in page in it. */
const key = 'kHistoryAtSignIn';
/** Browsers keep no more entries: from there on nobody can count them. */
const longestHistory = 50;
/** In milliseconds: a browser that can't go back says nothing. */
const longestStep = 5000;

/** Opens a sign-in page in this tab. It leads back with a link. */
export function openSignInPage(page: URL): void {
  // Whoever comes back may be somebody else, who finds no page of the present person there.
  history.replaceState(null, '', '/');
  // With this all that lay ahead is gone, and the entries can be counted.
  history.pushState(null, '', '/');
  sessionStorage.setItem(key, String(history.length));
  location.replace(page);
}

/** For a link that comes from elsewhere: there may be anything in this tab's history by then. */
export const forgetSignInPages = (): void => sessionStorage.removeItem(key);

/**
 * Steps back over the pages of a sign-in that is over, to where the app was before: else "back" would lead from
 * the home to them. The app begins anew there; this resolves only where the browser stays.
 */
export async function leaveSignInPages(): Promise<void> {
  const before = Number(sessionStorage.getItem(key));
  forgetSignInPages();
  const steps = history.length + 1 - before;
  if (before === 0 || steps <= 0 || history.length >= longestHistory) return;
  history.go(-steps);
  await new Promise((resolve) => setTimeout(resolve, longestStep));
}
