/*
 * Answers the requests of a sign-in server from people and sessions held elsewhere. There are two
 * ways in: `/authorize` leads the browser back to the app with tokens or a code, while `/token`
 * and `/signup` answer with JSON. A code from `/authorize` or from an e-mail link is worth a
 * session only once it is exchanged at `/token` with its verifier. The class itself remembers just
 * who hasn't confirmed their address yet.
 */
import { randomUUID } from 'node:crypto';
import type { People, Person } from './people.ts';
import type { Sessions } from './sessions.ts';
import { signInPage } from './sign_in_page.ts';

export interface Question {
  readonly url: URL;
  readonly method: string;
  readonly accessToken: string | undefined;
  readonly body: Readonly<Record<string, string>>;
}

/**
 * Whoever sends the answer tells the three forms apart by their key: data, a page to show, or an
 * address to go to.
 */
export type Answer =
  | { readonly status?: number; readonly json: unknown }
  | { readonly html: string }
  | { readonly location: string };

/**
 * The same code and message stand under two names each, so a client may read either.
 */
const refusal = (status: number, code: string, message: string): Answer => ({
  status,
  json: { code, error_code: code, message, msg: message },
});

/** Proves who people are: a page to sign in on, then tokens, or a code that is worth some. */
export class AccountServer {
  readonly #people: People;
  readonly #sessions: Sessions;
  /**
   * Holds the `Person` objects themselves, so a lookup works only with the same object that
   * `People` added, not with a copy.
   */
  readonly #unconfirmed = new Set<Person>();
  /** Lets nobody in. */
  refuses = false;
  /** Receives the e-mails. When it is set, a new account can be used only after its link in the e-mail was opened. */
  onMail: ((address: string, link: string) => void) | undefined;

  constructor(people: People, sessions: Sessions) {
    this.#people = people;
    this.#sessions = sessions;
  }

  answer(path: string, question: Question): Answer | undefined {
    const { url, method, accessToken, body } = question;
    // Method and path are matched together, so a GET of `/token` falls through to undefined, as an
    // unknown path does.
    switch (`${method} ${path}`) {
      case 'GET /authorize':
        return this.#authorize(url);
      case 'POST /token':
        return this.#exchange(url.searchParams.get('grant_type'), body);
      case 'POST /signup':
        return this.#signUp(url, body);
      case 'GET /verify':
        return this.#verify(url);
      case 'GET /user': {
        const person = this.#sessions.personOf(accessToken);
        return person ? { json: userOf(person) } : refusal(403, 'bad_jwt', 'invalid JWT');
      }
      case 'POST /logout': {
        const person = this.#sessions.personOf(accessToken);
        if (person) this.#sessions.end(person);
        // Logging out succeeds even when the token belongs to nobody, so doing it twice does no
        // harm.
        return { status: 204, json: undefined };
      }
    }
    return undefined;
  }

  #authorize(url: URL): Answer {
    // Checked before all else, because the page, the errors and the tokens below all depend on a
    // place to return to.
    const back = returnAddress(url);
    if (!back) return refusal(400, 'validation_failed', 'The return address is not on this device.');
    const chosen = url.searchParams.get('person');
    // The first visit names nobody and gets the page. The choice made there comes back to this
    // same path with `person` set.
    if (!chosen) return { html: signInPage(url, this.#people.known) };

    const challenge = url.searchParams.get('code_challenge');
    const person = this.#people.find('uuid', chosen);
    if (!person || this.refuses) {
      const description = person ? 'The server lets nobody in' : 'The user denied access';
      const error = { error: 'access_denied', error_code: 'access_denied', error_description: description };
      // An error travels where the success would have: in the query for an app that sent a
      // challenge, otherwise behind the #.
      return leadBack(back, error, challenge !== null);
    }
    if (challenge) return leadBack(back, { code: this.#sessions.makeCode(person, challenge) }, true);
    return leadBack(back, this.#sessions.open(person), false);
  }

  #exchange(grant: string | null, body: Question['body']): Answer {
    // While `refuses` is set, `#whoHas` isn't called, so no code or refresh token is taken from
    // the sessions.
    const person = this.refuses ? undefined : this.#whoHas(grant, body);
    // Comes after the proof, so only somebody with the right password learns that the address is
    // unconfirmed.
    if (person && this.#unconfirmed.has(person)) {
      return refusal(400, 'email_not_confirmed', 'Email not confirmed');
    }
    if (person) return this.#letIn(person);
    return grant === 'password'
      ? refusal(400, 'invalid_credentials', 'Invalid login credentials')
      : refusal(400, 'invalid_grant', 'This grant is not valid any more');
  }

  #whoHas(grant: string | null, body: Question['body']): Person | undefined {
    if (grant === 'pkce') return this.#sessions.takeCode(body.auth_code ?? '', body.code_verifier ?? '');
    if (grant === 'refresh_token') return this.#sessions.takeRefreshToken(body.refresh_token ?? '');
    const person = this.#people.find('email', body.email ?? '');
    return person && this.#people.hasPassword(person, body.password ?? '') ? person : undefined;
  }

  #signUp(url: URL, { email = '', password = '', code_challenge: challenge = '' }: Question['body']): Answer {
    if (this.refuses) return refusal(422, 'signup_disabled', 'Signups not allowed for this instance');
    const isKnown = this.#people.find('email', email) !== undefined;
    if (isKnown && !this.onMail) return refusal(422, 'user_already_exists', 'User already registered');
    // Stands before the made-up answer below, so that a short password is refused alike for known
    // and new addresses.
    if (password.length < 6) {
      return refusal(422, 'weak_password', 'Password should be at least 6 characters.');
    }
    // Nobody may find out who has an account: the answer is the same, with a made-up user.
    if (isKnown) return { json: userOf({ uuid: randomUUID(), name: email, email }) };
    const person = this.#people.add(email, email, password);
    if (!this.onMail) return this.#letIn(person);
    this.#unconfirmed.add(person);
    // Keeps the query of the sign-up, and with it `redirect_to`, which `#verify` needs. So
    // `/signup?redirect_to=x` becomes `/verify?redirect_to=x` before the token is added.
    const link = new URL(url.pathname.replace('signup', 'verify') + url.search, url);
    link.searchParams.set('token', this.#sessions.makeCode(person, challenge));
    this.onMail(email, link.href);
    return { json: userOf(person) };
  }

  /** The link of an e-mail leads back to the app, which changes its code for a session. */
  #verify(url: URL): Answer {
    const code = url.searchParams.get('token') ?? '';
    const person = this.#sessions.ownerOf(code);
    const back = returnAddress(url);
    if (!person || !back) return refusal(403, 'otp_expired', 'Email link is invalid or has expired');
    // From here on `#exchange` lets this person in. The code in the link is handed on to the app,
    // which still needs the verifier that fits the challenge from the sign-up.
    this.#unconfirmed.delete(person);
    return leadBack(back, { code }, true);
  }

  #letIn(person: Person): Answer {
    return { json: { ...this.#sessions.open(person), user: userOf(person) } };
  }
}

/** Tokens go nowhere but to apps on this device. A packaged one has a scheme of its own. */
function returnAddress(url: URL): URL | undefined {
  const text = url.searchParams.get('redirect_to') ?? '';
  const address = URL.canParse(text) ? new URL(text) : undefined;
  // The anchors demand the whole host name, so `localhost.example` fails. An IPv6 host keeps its
  // brackets in a URL. For a missing or unreadable address the empty string is tested, which
  // doesn't match.
  const isOwn = /^(localhost|127\.0\.0\.1|\[::1\]|login-callback)$/.test(address?.hostname ?? '');
  return isOwn ? address : undefined;
}

/** What is behind # stays in the browser, as befits tokens. A code may be seen by servers. */
function leadBack(address: URL, values: Readonly<Record<string, string | number>>, inQuery: boolean): Answer {
  const entries = Object.entries(values).map(([name, value]) => [name, String(value)]);
  // Setting parameters leaves the others in the address as they were, while the hash is replaced
  // as a whole.
  if (inQuery) for (const [name, value] of entries) address.searchParams.set(name!, value!);
  else address.hash = new URLSearchParams(entries).toString();
  return { location: address.href };
}

/**
 * Names each field that goes out, so whatever else a `Person` holds stays on the server.
 */
const userOf = ({ uuid, name, email }: Pick<Person, 'uuid' | 'name' | 'email'>) => ({
  id: uuid,
  aud: 'authenticated',
  role: 'authenticated',
  email,
  app_metadata: {},
  user_metadata: { name },
  created_at: '2026-01-01T00:00:00Z',
});
