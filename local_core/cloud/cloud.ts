/*
 * Answers requests that concern a cloud with a fixed value or a refusal, without touching a store.
 * The two refusing functions differ only in their error code.
 */
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { Handlers } from '../engine/handlers.ts';
import { refuse } from '../engine/refusal.ts';

const refuseAs = (code: ErrorCode) => () =>
  refuse(code, 'This app keeps everything on this device and has no cloud.');
const refuseSignIn = refuseAs(ErrorCode.UnsupportedAuthType);
const refuseCloud = refuseAs(ErrorCode.NotSupportYet);

/** What is asked of a core with a cloud, answered by one without. */
export const cloud: Handlers = {
  SignInWithEmailPassword: refuseSignIn,
  OauthSignIn: refuseSignIn,
  GetOauthURLWithProvider: refuseSignIn,
  SetEncryptionSecret: refuseCloud,
  PushRealtimeEvent: refuseCloud,
  UploadFile: refuseCloud,

  GetCloudConfig: () => ({}),
  SetCloudConfig(context, { enableSync, enableEncrypt }) {
    // There is no `return` here: the refusal has to throw, or the update below would be posted as
    // well.
    if (enableSync || enableEncrypt) refuseCloud();
    context.post('DidUpdateCloudConfig', 'user_cloud_config', {});
  },

  CheckEncryptionSign: () => ({ requireSecret: false }),
  UpdateNetworkState: () => {},
};
