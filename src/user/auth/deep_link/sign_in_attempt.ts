import { services } from '~/base/services.ts';
import { makeNuvexError } from '~/bridge/dispatch.ts';
import { keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';

/** The outcome of a sign-in that the person gave up. There is nothing to tell them. */
export const signInCancelled = makeNuvexError(ErrorCode.ConnectCancel, 'The sign-in was cancelled.');

/** When this device last sent somebody to a sign-in page. It outlives the page, which the person leaves for that. */
const beganKey = 'kSignInBegan';
const longest = 10 * 60 * 1000;

const storage = () => services.get(keyValueStorageKey);

/** Notes that a link may come now. Any earlier attempt is over. */
export const beginSignIn = (): Promise<void> => storage().set(beganKey, String(Date.now()));

export const isSignInUnderWay = async (): Promise<boolean> => {
  const age = Date.now() - Number((await storage().get(beganKey)) ?? Number.NaN);
  return age >= 0 && age < longest;
};

/** Says whether a link was expected, and ends that: each attempt lets in one. */
export async function endSignIn(): Promise<boolean> {
  const wasUnderWay = await isSignInUnderWay();
  await storage().remove(beganKey);
  return wasUnderWay;
}
