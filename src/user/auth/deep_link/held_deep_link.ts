declare global {
  interface Window {
    /** The link that a sign-in has come back with. index.html takes it off the address: see `vite.deep_link.ts`. */
    deepLink?: string;
  }
}

export const isDeepLinkHeld = (): boolean => window.deepLink !== undefined;

/** Keeps a link for the next launch, in memory alone. */
export const holdDeepLink = (link: string): void => {
  window.deepLink = link;
};

/** Each link is followed once. */
export function takeDeepLink(): string | undefined {
  const link = window.deepLink;
  delete window.deepLink;
  return link;
}
