/*
 * Builds the HTML of a page on which somebody is chosen by following a link. The parameter
 * "person" carries the choice, a uuid or "nobody" for Cancel, and the rest of the query travels
 * along, so the sign-in can go on from it.
 */
import type { Person } from './people.ts';

const services: Readonly<Record<string, string>> = { google: 'Google', github: 'GitHub', discord: 'Discord' };

/** Where an outside service asks who somebody is. Each name leads back to the same address, with the choice in it. */
export function signInPage(url: URL, people: readonly Person[]): string {
  const choice = (person: string, label: string) => {
    // A copy, because setting the parameter on the URL itself would change the caller's object.
    const target = new URL(url);
    target.searchParams.set('person', person);
    return `<a href="${escaped(target.pathname + target.search)}">${escaped(label)}</a>`;
  };
  const service = services[url.searchParams.get('provider') ?? ''] ?? 'your account';
  return `<!doctype html>
<html lang="en">
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width">
  <title>Sign in with ${service}</title>
  <style>
    :root { color-scheme: light dark; }
    body { font: 18px/1.5 system-ui; max-width: 360px; margin: 15vh auto; padding: 0 24px; }
    a { display: block; margin: 12px 0; padding: 14px; border: 1px solid; border-radius: 8px; color: inherit; text-decoration: none; }
  </style>
  <h1>Sign in with ${service}</h1>
  ${people.map(({ uuid, name }) => choice(uuid, name)).join('\n  ')}
  ${choice('nobody', 'Cancel')}
</html>`;
}

/**
 * An & turns into a reference to its code, 38, so a query with several parameters stays whole
 * inside the quoted href.
 */
const escaped = (text: string) => text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);
