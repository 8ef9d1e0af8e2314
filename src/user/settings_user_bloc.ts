/*
 * Keeps the signed-in person's profile in step with the core and sends their changes to it.
 * 'initial' starts listening and fetches the profile; both routes end in a 'didReceiveUserProfile'
 * event, which replaces the one in the state. An update event sends one changed field and records
 * only whether that worked. The new value therefore shows up only if 'initial' was handled before.
 */
import { Bloc } from '~/base/bloc.ts';
import { makeFailure, makeSuccess, type Result } from '~/base/result.ts';
import { send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { listen } from '~/bridge/notifications.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';

/** What people can change about themselves. */
type Change = 'name' | 'email' | 'iconUrl' | 'openaiKey' | 'stabilityAiKey';

export type SettingsUserEvent =
  | { readonly type: 'initial' }
  | { readonly type: 'didReceiveUserProfile'; readonly newUserProfile: UserProfilePB }
  | { readonly type: 'updateUserName'; readonly name: string }
  | { readonly type: 'updateUserIcon'; readonly iconUrl: string }
  | { readonly type: 'updateUserEmail'; readonly email: string }
  | { readonly type: 'updateUserOpenAIKey'; readonly openaiKey: string }
  | { readonly type: 'updateUserStabilityAiKey'; readonly stabilityAiKey: string };

export interface SettingsUserState {
  readonly userProfile: UserProfilePB;
  /** Whether the last change was stored; a failure is a sentence for the person. */
  readonly successOrFailure: Result<void, string>;
}

/** The person who is signed in, always as the core knows them: a change shows once it is stored. */
export class SettingsUserBloc extends Bloc<SettingsUserEvent, SettingsUserState> {
  constructor(userProfile: UserProfilePB) {
    super({ userProfile, successOrFailure: makeSuccess(undefined) });
  }

  protected override async handle(event: SettingsUserEvent): Promise<void> {
    switch (event.type) {
      case 'initial':
        // Each 'initial' adds another listener that lasts until the bloc closes, so one is enough.
        return this.#follow();
      case 'didReceiveUserProfile':
        return this.emit({ ...this.state, userProfile: event.newUserProfile });
      case 'updateUserName':
        return this.#update({ name: event.name });
      case 'updateUserIcon':
        return this.#update({ iconUrl: event.iconUrl });
      case 'updateUserEmail':
        return this.#update({ email: event.email });
      case 'updateUserOpenAIKey':
        return this.#update({ openaiKey: event.openaiKey });
      case 'updateUserStabilityAiKey':
        return this.#update({ stabilityAiKey: event.stabilityAiKey });
    }
  }

  async #follow(): Promise<void> {
    // Serves both the notifications and the first answer. A failure is only logged, and the
    // profile shown before stays.
    const receive = (result: Result<UserProfilePB, unknown>) => {
      if (result.kind === 'failure') logError(result.failure);
      else this.add({ type: 'didReceiveUserProfile', newUserProfile: result.value });
    };
    // Listening starts before the profile is asked for, so a change that happens in between isn't
    // missed.
    this.onClose(listen(String(this.state.userProfile.id), { DidUpdateUserProfile: receive }));
    receive(await send('GetUserProfile'));
  }

  async #update(change: Partial<Record<Change, string>>): Promise<void> {
    // Clears the failure of an earlier change, so that an old message doesn't stand while the new
    // request is under way.
    this.emit({ ...this.state, successOrFailure: makeSuccess(undefined) });
    const answer = await send('UpdateUserProfile', { id: this.state.userProfile.id, ...change });
    // The profile is left alone here, since the stored one comes by DidUpdateUserProfile.
    if (answer.kind === 'success') return;
    logError(answer.failure);
    // The state is read anew after the wait, which keeps a profile that arrived in the meantime.
    this.emit({ ...this.state, successOrFailure: makeFailure(answer.failure.msg) });
  }
}
