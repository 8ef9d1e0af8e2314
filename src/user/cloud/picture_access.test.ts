/*
 * Checks which picture addresses get the person's token and that an unreadable token isn't logged.
 * signIn registers a cloud address and a profile, and leave then asks cloudPictureAccess about one
 * picture. The answer is either the account with its header or undefined.
 */
import { create } from '@bufbuild/protobuf';
import { afterEach, expect, test, vi } from 'vitest';
import { services } from '~/base/services.ts';
import { AuthTypePB, UserProfilePBSchema } from '~proto/user_pb.ts';
import { type UserProfile, userProfileKey } from '../user_profile.ts';
import { type CloudEnv, cloudEnvKey } from './cloud_env.ts';
import { cloudPictureAccess } from './picture_access.ts';

afterEach(async () => {
  await services.reset();
  vi.restoreAllMocks();
});

function signIn(cloudAddress: string, token: string): void {
  const velquistCloudConfig = { base_url: cloudAddress, ws_base_url: '', gotrue_url: '' };
  const env: Partial<CloudEnv> = { authenticatorType: 'velquistCloud', velquistCloudConfig };
  services.register(cloudEnvKey, () => env as CloudEnv);
  // With state already set, cloudPictureAccess doesn't call load, which this bare object lacks.
  const profile = {
    state: create(UserProfilePBSchema, { id: 7n, authenticator: AuthTypePB.VelquistCloud, token }),
  } as UserProfile;
  services.register(userProfileKey, () => profile);
}
const token = JSON.stringify({ access_token: 'secret' });
const leave = (address: string) => cloudPictureAccess(new URL(address));

// The host must equal cloud.example or end in '.cloud.example', so 'evilcloud.example' fails for
// want of the dot. What stands before an @ is a user name, which makes evil.example the host in
// that case. Port 8443 differs from the cloud's default port, which URL gives as an empty string.
test.each([
  ['https://cloud.example/a.png', true],
  ['https://files.cloud.example/a.png', true],
  ['http://files.cloud.example/a.png', false],
  ['https://cloud.example.evil.example/a.png', false],
  ['https://evilcloud.example/a.png', false],
  ['https://evil.example/https://files.cloud.example/a.png', false],
  ['https://cloud.example@evil.example/a.png', false],
  ['https://cloud.example:8443/a.png', false],
])('whether the token goes to %s: %s', async (address, goes) => {
  signIn('https://cloud.example', token);
  expect(await leave(address)).toEqual(
    goes ? { account: '7 at https://cloud.example', headers: { Authorization: 'Bearer secret' } } : undefined,
  );
});

test('without a cloud it goes nowhere', async () => {
  signIn('', token);
  expect(await leave('https://cloud.example/a.png')).toBeUndefined();
});

test('a token that can’t be read stays out of the log', async () => {
  const logged = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // This is not JSON, so parsing throws; the test then searches all that was passed to
  // console.warn.
  signIn('https://cloud.example', 'secret');
  expect(await leave('https://cloud.example/a.png')).toBeUndefined();
  const lines = JSON.stringify(logged.mock.calls);
  expect(lines).toContain('unable to decode token');
  expect(lines).not.toContain('secret');
});
