import type { SignInLink } from '../auth_service.ts';

/** What proves who somebody is: a token for the core to use, or a code that a Supabase project changes for a session. */
type Proof = 'access_token' | 'code';

export type DeepLink =
  | ({ readonly type: 'signIn' } & SignInLink)
  /** The person has turned back, or the server has refused. */
  | { readonly type: 'notFinished' };

/** What comes back from a sign-in page. Undefined for all that none would send to `home`, the app's own address. */
export function readDeepLink(link: string, home: string, proof: Proof): DeepLink | undefined {
  if (!URL.canParse(link)) return undefined;
  const url = new URL(link);
  if (placeOf(url) !== placeOf(new URL(home))) return undefined;
  const said = new Map([...url.searchParams, ...new URLSearchParams(url.hash.slice(1))]);
  if (said.has('error')) return { type: 'notFinished' };
  const given = said.get(proof);
  const isWhole = proof === 'code' ? /^[\w-]+$/ : { test: isToken };
  return given && isWhole.test(given) ? { type: 'signIn', link, proof: given } : undefined;
}

/** All of a link that may be shown or logged. */
export const placeOf = ({ protocol, host, pathname }: URL): string =>
  `${protocol}//${host}${pathname.replace(/\/$/, '')}`;

/** Three parts, of which the first two are records. Whether it is genuine only the server can say. */
function isToken(text: string): boolean {
  const parts = text.split('.');
  return parts.length === 3 && parts.slice(0, 2).every(isRecord);
}

function isRecord(part: string): boolean {
  try {
    const value: unknown = JSON.parse(atob(part.replaceAll('-', '+').replaceAll('_', '/')));
    return typeof value === 'object' && value !== null;
  } catch {
    return false;
  }
}
