import { services } from '~/base/services.ts';
import { makeNuvexError } from '~/bridge/dispatch.ts';
import { keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { isPackaged } from '~/platform/packaged.ts';
import type { Preferences } from '~/platform/preferences.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';

/** The outcome of a sign-in that the person gave up. There is nothing to tell them. */
export const signInCancelled = makeNuvexError(ErrorCode.ConnectCancel, 'The sign-in was cancelled.');

type Place = Pick<Preferences, 'get' | 'set' | 'remove'>;
const device = (): Place => services.get(keyValueStorageKey);
const tab: Place = {
  get: async (key) => sessionStorage.getItem(key) ?? undefined,
  set: async (key, value) => sessionStorage.setItem(key, value),
  remove: async (key) => sessionStorage.removeItem(key),
};

const longest = 10 * 60 * 1000;

/** A sign-in that the person has begun, and that ends with a link. It outlives the page. */
class SignInAttempt {
  readonly #key: string;
  readonly #place: () => Place;

  constructor(key: string, place: () => Place) {
    this.#key = key;
    this.#place = place;
  }

  /** Notes that a link may come now. Any earlier attempt is over. */
  begin(): Promise<void> {
    return this.#place().set(this.#key, String(Date.now()));
  }

  async isUnderWay(): Promise<boolean> {
    const age = Date.now() - Number((await this.#place().get(this.#key)) ?? Number.NaN);
    return age >= 0 && age < longest;
  }

  /** Says whether a link was expected, and ends that: each attempt lets in one. */
  async end(): Promise<boolean> {
    const wasUnderWay = await this.isUnderWay();
    await this.#place().remove(this.#key);
    return wasUnderWay;
  }
}

/**
 * On a sign-in page. It leads back to the same tab of a browser: what comes in another one is a stranger's link. A
 * packaged app may have been ended meanwhile.
 */
export const signInOnPage = new SignInAttempt('kSignInBegan', () => (isPackaged() ? device() : tab));

/** By a link that a project sends by e-mail. It opens in any tab, and of use only where it was asked for. */
export const signInByEmail = new SignInAttempt('kSignInByEmail', device);
