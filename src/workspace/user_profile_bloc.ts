/*
 * Brings together the workspace's settings and the user's profile as one state. The single event
 * starts both requests, and the state goes from initial to loading and then to success or failure.
 * Sending the event again runs the same path once more, through loading.
 */
import { Bloc } from '~/base/bloc.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { type AuthService, authServiceKey } from '~/user/auth/auth_service.ts';
import type { WorkspaceSettingPB } from '~proto/folder_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';

export type UserProfileEvent = { readonly type: 'started' };

/**
 * Settings and profile exist only in the success state, so a page has to check `type` before it
 * can read them.
 */
export type UserProfileState =
  | { readonly type: 'initial' }
  | { readonly type: 'loading' }
  | { readonly type: 'workspaceFailure' }
  | {
      readonly type: 'success';
      readonly workspaceSettings: WorkspaceSettingPB;
      readonly userProfile: UserProfilePB;
    };

/** Loads the current workspace and the person who is signed in, for the pages that can't show anything without them. */
export class UserProfileBloc extends Bloc<UserProfileEvent, UserProfileState> {
  readonly #authService: AuthService;

  /**
   * The service is looked up only when none is passed, so a caller can hand in its own without
   * registering it.
   */
  constructor(authService = services.get(authServiceKey)) {
    super({ type: 'initial' });
    this.#authService = authService;
  }

  protected override async handle(_event: UserProfileEvent): Promise<void> {
    this.emit({ type: 'loading' });
    // Neither request needs the other's answer, so both run at the same time. Failures come back
    // as values with a `kind`, so they are looked at once both answers are there.
    const [workspace, user] = await Promise.all([
      send('GetCurrentWorkspaceSetting'),
      this.#authService.getUser(),
    ]);
    // One failure is enough, and the state doesn't say which of the two it was. Checking both here
    // is also what lets the compiler accept `value` on each in the other branch.
    if (workspace.kind === 'failure' || user.kind === 'failure') this.emit({ type: 'workspaceFailure' });
    else this.emit({ type: 'success', workspaceSettings: workspace.value, userProfile: user.value });
  }
}
