import { makeFailure } from '~/base/result.ts';
import { type CoreResult, makeNuvexError } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { isPackaged } from '~/platform/packaged.ts';
import { isPrivateLine } from '~/platform/private_line.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';
import { returnAddress } from './return_address.ts';
import { signInCancelled, signInOnPage } from './sign_in_attempt.ts';
import { openSignInPage } from './sign_in_pages.ts';

/**
 * Leads the person to a sign-in page, in this tab: only one can have the store. In a packaged app the phone opens its
 * browser. It answers only when nobody left: what comes of it comes with a link, which the next launch takes up.
 */
export async function leaveToSignIn(page: string, isWanted = () => true): Promise<CoreResult<UserProfilePB>> {
  const address = URL.canParse(page) ? new URL(page) : undefined;
  if (!address || !isPrivateLine(address)) {
    logError('sign in with oauth error -10003');
    return makeFailure(makeNuvexError(ErrorCode.UserUnauthorized, t('signIn.refused')));
  }
  address.searchParams.set('redirect_to', returnAddress());
  await signInOnPage.begin();
  if (!(await canReach(address))) {
    await signInOnPage.end();
    return makeFailure(makeNuvexError(ErrorCode.HttpError, t('signIn.offline')));
  }
  if (!isWanted()) await signInOnPage.end();
  if (!(await signInOnPage.isUnderWay())) return makeFailure(signInCancelled);
  if (isPackaged()) location.assign(address);
  else openSignInPage(address);
  return new Promise(() => {});
}

/** How long a server may take to show that it is there, in milliseconds. */
const longestWait = 30_000;

/** Without a network the browser would show a page of its own, from which an installed app has no way back. */
const canReach = ({ origin }: URL): Promise<boolean> =>
  fetch(origin, {
    method: 'HEAD',
    mode: 'no-cors',
    credentials: 'omit',
    cache: 'no-store',
    signal: AbortSignal.timeout(longestWait),
  }).then(
    () => true,
    () => false,
  );
