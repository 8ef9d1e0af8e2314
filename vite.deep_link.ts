import type { Plugin } from 'vite';

/** `src/user/auth/deep_link/held_deep_link.ts` takes it from there. */
const script = `
      // A sign-in comes back with what opens the account: that leaves the address and the history before anything else runs.
      if (location.pathname === '/login-callback') {
        window.deepLink = location.href;
        history.replaceState(null, '', '/');
      }
    `;

/** Puts this script first into index.html, where people can have an account. */
export function deepLinkOffAddress(): Plugin {
  let hasAccounts = false;
  return {
    name: 'deep-link-off-address',
    configResolved({ env }) {
      hasAccounts = Boolean(env.VITE_CLOUD_CORE);
    },
    transformIndexHtml: {
      order: 'pre',
      handler: () => (hasAccounts ? [{ tag: 'script', children: script, injectTo: 'head-prepend' }] : []),
    },
  };
}
