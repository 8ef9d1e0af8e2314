import { makeFailure } from '~/base/result.ts';
import { type CoreResult, makeNuvexError, send } from '~/bridge/dispatch.ts';
import { openLink } from '~/platform/links.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { AuthTypePB, ProviderTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import type { OAuthPlatform } from './auth_service.ts';
import { CoreAuthService } from './core_auth_service.ts';
import type { VelquistCloudDeepLink } from './velquist_cloud_deep_link.ts';

const providers: Record<OAuthPlatform, ProviderTypePB> = {
  google: ProviderTypePB.Google,
  github: ProviderTypePB.Github,
  discord: ProviderTypePB.Discord,
};

const cloudOAuthError = makeNuvexError(ErrorCode.UserUnauthorized, 'sign in with oauth error -10003');

/** Accounts of the maker's cloud: the person signs in in the browser and comes back through a link. */
export class VelquistCloudAuthService extends CoreAuthService {
  readonly #deepLink: VelquistCloudDeepLink;

  constructor(deepLink: VelquistCloudDeepLink) {
    super(AuthTypePB.VelquistCloud);
    this.#deepLink = deepLink;
  }

  override async signInWithOAuth(platform: OAuthPlatform): Promise<CoreResult<UserProfilePB>> {
    const answer = await send('GetOauthURLWithProvider', { provider: providers[platform] });
    if (answer.kind === 'failure') return answer;
    if (!openLink(answer.value.oauthUrl)) return makeFailure(cloudOAuthError);
    return this.#deepLink.waitForSignIn();
  }
}
