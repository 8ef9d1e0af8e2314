import { ServiceKey, services } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { listenToAll } from '~/bridge/notifications.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import { authServiceKey } from './auth/auth_service.ts';

/** What people can change about themselves. */
type Change = Partial<Record<'name' | 'email' | 'iconUrl' | 'openaiKey' | 'stabilityAiKey', string>>;

/** The person who is signed in, as the core knows them. Undefined until that was read. */
export class UserProfile extends Store<UserProfilePB | undefined> {
  readonly dispose: () => void;

  constructor() {
    super(undefined);
    this.dispose = listenToAll({ DidUpdateUserProfile: (result) => this.#receive(result) });
  }

  /** Sets the profile that the launch has read. After a reload many pages need it, and not all of them load it. */
  know(user: UserProfilePB): void {
    this.emit(user);
  }

  readonly load = async (): Promise<CoreResult<UserProfilePB>> =>
    this.#receive(await services.get(authServiceKey).getUser());

  /** Shows once it is stored; a refusal is told. */
  async update(change: Change): Promise<CoreResult<void>> {
    return runCommand(send('UpdateUserProfile', { id: this.state?.id, ...change }));
  }

  #receive(result: CoreResult<UserProfilePB>): CoreResult<UserProfilePB> {
    if (result.kind === 'failure') logRefusal(result.failure);
    else this.emit(result.value);
    return result;
  }
}

/** Whether the person's pages are kept on this device alone. Somebody who isn't known yet has no cloud either. */
export const isLocalUser = (): boolean =>
  (services.get(userProfileKey).state?.authenticator ?? AuthTypePB.Local) === AuthTypePB.Local;

export const userProfileKey = new ServiceKey<UserProfile>('UserProfile', {
  make: () => new UserProfile(),
  dispose: (profile) => profile.dispose(),
});
