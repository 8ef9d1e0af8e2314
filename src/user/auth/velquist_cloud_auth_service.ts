/*
 * Signs people in to the cloud in two ways, leaving the rest to CoreAuthService. For OAuth it asks
 * the core for a page address and hands that to leaveToSignIn. For a link it sends the whole link
 * with the device id to the core, whose answer goes back to the caller unchanged.
 */
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { getDeviceId } from '~/platform/device_id.ts';
import { AuthTypePB, ProviderTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import type { OAuthPlatform, SignInLink } from './auth_service.ts';
import { CoreAuthService } from './core_auth_service.ts';
import { leaveToSignIn } from './deep_link/leave_to_sign_in.ts';

const providers: Record<OAuthPlatform, ProviderTypePB> = {
  google: ProviderTypePB.Google,
  github: ProviderTypePB.Github,
  discord: ProviderTypePB.Discord,
};

/** Accounts of the maker's cloud. The core names the sign-in page, and reads the link that comes back. */
export class VelquistCloudAuthService extends CoreAuthService {
  constructor() {
    super(AuthTypePB.VelquistCloud);
  }

  override async signInWithOAuth(
    platform: OAuthPlatform,
    isWanted?: () => boolean,
  ): Promise<CoreResult<UserProfilePB>> {
    const answer = await send('GetOauthURLWithProvider', { provider: providers[platform] });
    // A failed request for the address is returned as it stands; leaveToSignIn, and with it
    // isWanted, is then never reached.
    return answer.kind === 'success' ? leaveToSignIn(answer.value.oauthUrl, isWanted) : answer;
  }

  override async signInWithLink({ link }: SignInLink): Promise<CoreResult<UserProfilePB>> {
    const map = { sign_in_url: link, device_id: await getDeviceId() };
    return send('OauthSignIn', { map, authenticator: AuthTypePB.VelquistCloud });
  }
}
