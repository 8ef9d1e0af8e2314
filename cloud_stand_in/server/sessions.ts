import { createHash, randomBytes } from 'node:crypto';
import type { Person } from './people.ts';

const lifetime = 3600;

/** The tokens and codes that are out, and whose they are. */
export class Sessions {
  /** Every token and code that ever went out. Nobody may find one where it doesn't belong. */
  readonly handedOut: string[] = [];
  readonly #accessTokens = new Map<string, Person>();
  readonly #refreshTokens = new Map<string, Person>();
  readonly #codes = new Map<string, { person: Person; challenge: string }>();

  open(person: Person) {
    const expiresAt = Math.floor(Date.now() / 1000) + lifetime;
    const accessToken = makeToken({ sub: person.uuid, exp: expiresAt });
    const refreshToken = random();
    this.handedOut.push(accessToken, refreshToken);
    this.#accessTokens.set(accessToken, person);
    this.#refreshTokens.set(refreshToken, person);
    return {
      access_token: accessToken,
      refresh_token: refreshToken,
      token_type: 'bearer',
      expires_in: lifetime,
      expires_at: expiresAt,
    };
  }

  personOf(accessToken: string | undefined): Person | undefined {
    return this.#accessTokens.get(accessToken ?? '');
  }

  /** A refresh token counts once. */
  takeRefreshToken(token: string): Person | undefined {
    const person = this.#refreshTokens.get(token);
    this.#refreshTokens.delete(token);
    return person;
  }

  makeCode(person: Person, challenge: string): string {
    const code = random();
    this.handedOut.push(code);
    this.#codes.set(code, { person, challenge });
    return code;
  }

  ownerOf(code: string): Person | undefined {
    return this.#codes.get(code)?.person;
  }

  /** A code counts once, and only with the text whose digest the sign-in began with. */
  takeCode(code: string, verifier: string): Person | undefined {
    const entry = this.#codes.get(code);
    this.#codes.delete(code);
    const challenge = createHash('sha256').update(verifier).digest('base64url');
    return entry?.challenge === challenge ? entry.person : undefined;
  }

  end(person: Person): void {
    for (const tokens of [this.#accessTokens, this.#refreshTokens]) {
      for (const [token, owner] of tokens) if (owner === person) tokens.delete(token);
    }
  }
}

const random = () => randomBytes(24).toString('base64url');

/** Has the form of a JSON web token, which clients read. Nobody but this server can tell a real one. */
function makeToken(claims: object): string {
  const encode = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url');
  return [encode({ alg: 'HS256', typ: 'JWT' }), encode({ ...claims, role: 'authenticated' }), random()].join(
    '.',
  );
}
