import { ServiceKey } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';

export type OAuthPlatform = 'google' | 'github' | 'discord';

/** What a sign-in page has sent back. */
export interface SignInLink {
  readonly link: string;
  /** The part of it that proves who somebody is. */
  readonly proof: string;
}

/** The one way in which screens sign people in and out. The core keeps the user; a cloud only proves who it is. */
export interface AuthService {
  signIn(email: string, password: string): Promise<CoreResult<UserProfilePB>>;
  signUp(name: string, email: string, password: string): Promise<CoreResult<UserProfilePB>>;
  /** Makes a new account that lives on this device. Ask for the last one first: a new one hides its pages. */
  signUpAsGuest(): Promise<CoreResult<UserProfilePB>>;
  /**
   * Leaves the app for a sign-in page, if that `isWanted` still when the page can be reached. Answers only when that
   * fails: what comes of it comes back with a link.
   */
  signInWithOAuth(platform: OAuthPlatform, isWanted?: () => boolean): Promise<CoreResult<UserProfilePB>>;
  signInWithLink(link: SignInLink): Promise<CoreResult<UserProfilePB>>;
  /** A failure means that the user is still signed in: say so, and don't restart. */
  signOut(): Promise<CoreResult<void>>;
  getUser(): Promise<CoreResult<UserProfilePB>>;
}

export const authServiceKey = new ServiceKey<AuthService>('AuthService');
