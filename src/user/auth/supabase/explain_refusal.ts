import { type AuthError, isAuthRetryableFetchError } from '@supabase/auth-js';
import { type FailureOf, makeFailure } from '~/base/result.ts';
import { makeNuvexError } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { type TextKey, t } from '~/ui_kit/translations/index.ts';
import { ErrorCode, type NuvexError } from '~proto/envelope_pb.ts';

/** What a project refuses for a reason that the person can do something about. */
const reasons: Readonly<Record<string, readonly [ErrorCode, TextKey]>> = {
  invalid_credentials: [ErrorCode.PasswordNotMatch, 'signIn.wrongPassword'],
  email_not_confirmed: [ErrorCode.AwaitingEmailConfirmation, 'signUp.confirmEmail'],
  email_address_invalid: [ErrorCode.EmailFormatInvalid, 'signUp.invalidEmailError'],
  validation_failed: [ErrorCode.EmailFormatInvalid, 'signUp.invalidEmailError'],
  email_exists: [ErrorCode.EmailAlreadyExists, 'signUp.emailTaken'],
  user_already_exists: [ErrorCode.EmailAlreadyExists, 'signUp.emailTaken'],
  weak_password: [ErrorCode.PasswordFormatInvalid, 'signUp.weakPasswordError'],
  // A link that another device has asked for, or that is too old.
  pkce_code_verifier_not_found: [ErrorCode.MissingAuthField, 'signIn.linkRefused'],
  bad_code_verifier: [ErrorCode.MissingAuthField, 'signIn.linkRefused'],
  flow_state_expired: [ErrorCode.MissingAuthField, 'signIn.linkRefused'],
  flow_state_not_found: [ErrorCode.MissingAuthField, 'signIn.linkRefused'],
};

/** A refusal as a sentence. The log gets its code: the server's own words may quote the person. */
export function explainRefusal(title: string, error: AuthError): FailureOf<NuvexError> {
  logError(`${title}: ${error.code ?? error.status ?? error.name}`);
  // "Password should be at least 6 characters." Another rule has no such number.
  const [, length] =
    /at least (\d+) characters/.exec(error.code === 'weak_password' ? error.message : '') ?? [];
  if (length) {
    return makeFailure(
      makeNuvexError(ErrorCode.PasswordFormatInvalid, t('signUp.shortPasswordError', { length })),
    );
  }
  const [code, text] = isAuthRetryableFetchError(error)
    ? ([ErrorCode.HttpError, 'signIn.offline'] as const)
    : (reasons[error.code ?? ''] ?? [ErrorCode.UserUnauthorized, 'signIn.refused']);
  return makeFailure(makeNuvexError(code, t(text)));
}
