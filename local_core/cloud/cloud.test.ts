/*
 * Sends a core that nobody has signed in to the requests that belong to a cloud, and checks the
 * error code or plain answer that each gets. Refused requests, fixed answers and settings all run
 * on one core.
 */
import { expect, it } from 'vitest';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { TestCore } from '../testing/test_core.ts';

it('answers for the cloud that it has not, also before anybody has signed in', async () => {
  const core = await TestCore.start();
  const refused = [
    ['SignInWithEmailPassword', ErrorCode.UnsupportedAuthType],
    ['OauthSignIn', ErrorCode.UnsupportedAuthType],
    ['GetOauthURLWithProvider', ErrorCode.UnsupportedAuthType],
    ['SetEncryptionSecret', ErrorCode.NotSupportYet],
    ['PushRealtimeEvent', ErrorCode.NotSupportYet],
    ['UploadFile', ErrorCode.NotSupportYet],
  ] as const;
  for (const [event, code] of refused) expect(await core.codeOf(core.sendBytes(event)), event).toBe(code);

  expect(await core.send('GetCloudConfig')).toMatchObject({ enableSync: false, serverUrl: '' });
  expect(await core.send('CheckEncryptionSign')).toMatchObject({ requireSecret: false });
  await core.send('UpdateNetworkState', {});
  expect(await core.codeOf(core.send('SetCloudConfig', { enableSync: true }))).toBe(ErrorCode.NotSupportYet);
  await core.send('SetCloudConfig', { enableSync: false });
  // The refused `SetCloudConfig` has to fail before it posts. The one notification here therefore
  // comes from the second request, which leaves sync off.
  expect(core.takeNotificationNames()).toEqual(['DidUpdateCloudConfig @user_cloud_config']);
});
