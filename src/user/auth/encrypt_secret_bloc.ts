import { Bloc } from '~/base/bloc.ts';
import { services } from '~/base/services.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import type { NuvexError } from '~proto/envelope_pb.ts';
import { userProfileKey } from '../user_profile.ts';
import { authServiceKey } from './auth_service.ts';
import { noteKeptSecret } from './encryption_secret.tsx';

type EncryptSecretEvent =
  { readonly type: 'setEncryptSecret'; readonly secret: string } | { readonly type: 'cancelInputSecret' };

type EncryptSecretState =
  /** `failure` says why the last try did not succeed. */
  | { readonly type: 'asking'; readonly failure?: NuvexError }
  | { readonly type: 'checking' }
  /** The pages can be read, or the person has signed out: whoever shows this bloc restarts the app. */
  | { readonly type: 'done' };

/** Asks for the secret of an encrypted account, without which nothing of it can be read. */
export class EncryptSecretBloc extends Bloc<EncryptSecretEvent, EncryptSecretState> {
  constructor() {
    super({ type: 'asking' });
  }

  protected override async handle(event: EncryptSecretEvent): Promise<void> {
    if (event.type === 'cancelInputSecret') {
      this.emit({ type: 'checking' });
      return this.#end(await services.get(authServiceKey).signOut());
    }
    if (this.state.type !== 'asking') return;
    this.emit({ type: 'checking' });
    // Copied text often has a blank at its edge, and dots hide it.
    const answer = await this.#send(event.secret.trim());
    if (answer.kind === 'success') await noteKeptSecret();
    this.#end(answer);
  }

  async #send(encryptionSecret: string): Promise<CoreResult<void>> {
    const user = await services.get(userProfileKey).load();
    if (user.kind === 'failure') return user;
    const { id: userId, encryptionType, encryptionSign } = user.value;
    return send('SetEncryptionSecret', { userId, encryptionSecret, encryptionType, encryptionSign });
  }

  #end(answer: CoreResult<void>): void {
    if (answer.kind === 'failure') logRefusal(answer.failure);
    this.emit(answer.kind === 'success' ? { type: 'done' } : { type: 'asking', failure: answer.failure });
  }
}
