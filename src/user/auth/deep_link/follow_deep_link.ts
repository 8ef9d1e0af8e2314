import { makeFailure } from '~/base/result.ts';
import { services } from '~/base/services.ts';
import { type CoreResult, makeNuvexError } from '~/bridge/dispatch.ts';
import { logError, logLevel0 } from '~/bridge/log.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';
import { currentCloudType, isCloudSyncEnabled } from '../../cloud/cloud_env.ts';
import { authServiceKey } from '../auth_service.ts';
import { offerSecret } from '../encryption_secret.tsx';
import { endInWords } from '../end_in_words.ts';
import { askAboutDeepLink } from './ask_about_deep_link.tsx';
import { type DeepLink, placeOf, readDeepLink } from './read_deep_link.ts';
import { returnAddress } from './return_address.ts';
import { signInByEmail, signInOnPage } from './sign_in_attempt.ts';
import { forgetSignInPages, leaveSignInPages } from './sign_in_pages.ts';

/** A link as the chosen cloud sends it; undefined for any other. It opens an account, so the log never has it. */
export function readOwnDeepLink(link: string): DeepLink | undefined {
  logLevel0(`onDeepLink: ${URL.canParse(link) ? placeOf(new URL(link)) : 'no address'}`);
  if (!isCloudSyncEnabled()) return undefined;
  const proof = currentCloudType() === 'supabase' ? 'code' : 'access_token';
  return readDeepLink(link, returnAddress(), proof);
}

/**
 * Signs in whom a link names, if this device has asked for it or the person now wants it. Undefined when they don't:
 * nothing has changed then. `onAccepted` is called before that takes time.
 */
export async function followDeepLink(
  link: string,
  onAccepted: () => void,
): Promise<CoreResult<UserProfilePB> | undefined> {
  const read = readOwnDeepLink(link);
  if (!read) {
    logError('onDeepLinkError: Unexpected deep link');
    return makeFailure(makeNuvexError(ErrorCode.MissingAuthField, t('signIn.linkRefused')));
  }
  const isFromPage = await signInOnPage.end();
  if (!isFromPage) forgetSignInPages();
  const isExpected = isFromPage || (await signInByEmail.end());
  if (read.type === 'notFinished') {
    if (isFromPage) {
      // The sign-in screen, to which the tab goes back, says so.
      await signInOnPage.begin();
      await leaveSignInPages();
      await signInOnPage.end();
    }
    return makeFailure(makeNuvexError(ErrorCode.UserUnauthorized, t('signIn.notFinished')));
  }
  if (!isExpected && !(await askAboutDeepLink())) return undefined;
  // The sign-in may end the session of somebody with encrypted pages, who needs their secret to get back.
  if (!(await offerSecret())) return undefined;
  onAccepted();
  return endInWords(services.get(authServiceKey).signInWithLink(read));
}
