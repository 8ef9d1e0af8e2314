import { makeFailure } from '~/base/result.ts';
import { type CoreResult, makeNuvexError } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';

/** A sign-in that breaks on its way, as on a device without room, ends with a sentence, too. */
export const endInWords = (signIn: Promise<CoreResult<UserProfilePB>>): Promise<CoreResult<UserProfilePB>> =>
  signIn.catch((error) => {
    logError(error);
    return makeFailure(makeNuvexError(ErrorCode.UserUnauthorized, t('signIn.refused')));
  });
