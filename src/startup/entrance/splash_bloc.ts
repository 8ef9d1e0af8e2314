/*
 * Asks the auth service for the current user and turns the result into a state that the splash
 * screen acts on. Each getUser event emits initial first and the outcome afterwards, so one bloc
 * serves the first look as well as every retry.
 */
import { Bloc } from '~/base/bloc.ts';
import { fold } from '~/base/result.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import type { AuthService } from '~/user/auth/auth_service.ts';
import { ErrorCode, type NuvexError } from '~proto/envelope_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';

type AuthState =
  | { readonly type: 'initial' }
  | { readonly type: 'authenticated'; readonly userProfile: UserProfilePB }
  | { readonly type: 'unauthenticated'; readonly error: NuvexError }
  /** Nobody knows who is signed in. Their pages may well be there, so this isn't "nobody". */
  | { readonly type: 'failed'; readonly error: NuvexError };

interface SplashState {
  readonly auth: AuthState;
}

type SplashEvent = { readonly type: 'getUser' };

/** Finds out who is signed in. */
export class SplashBloc extends Bloc<SplashEvent, SplashState> {
  readonly #authService: AuthService;

  constructor(authService: AuthService) {
    super({ auth: { type: 'initial' } });
    this.#authService = authService;
  }

  protected async handle(_getUser: SplashEvent): Promise<void> {
    // Each emit carries a new auth object, so an effect that depends on auth runs again even if a
    // retry fails just as the last try did.
    this.emit({ auth: { type: 'initial' } });
    this.emit({ auth: authStateOf(await this.#authService.getUser()) });
  }
}

/**
 * Only UserUnauthorized means signed out. An error with the code Internal, for example, becomes
 * failed, which leads to another try and not to the sign-in page.
 */
const authStateOf = (user: CoreResult<UserProfilePB>): AuthState =>
  fold<UserProfilePB, NuvexError, AuthState>(
    user,
    (userProfile) => ({ type: 'authenticated', userProfile }),
    (error) => ({ type: error.code === ErrorCode.UserUnauthorized ? 'unauthenticated' : 'failed', error }),
  );
