import { Bloc } from '~/base/bloc.ts';
import { send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { ErrorCode, type NuvexError } from '~proto/envelope_pb.ts';

type AnonUserEvent = { readonly type: 'initial' } | { readonly type: 'openAnonUser' };

/**
 * Whether this device has had a guest before. Only `none` allows to make a new one, which would
 * otherwise hide the earlier guest's pages.
 */
export type AnonUserState =
  | { readonly type: 'asking' }
  | { readonly type: 'unknown'; readonly failure: NuvexError }
  | { readonly type: 'none' }
  /** `failure` says why the last try to open the guest did not succeed. */
  | { readonly type: 'found'; readonly failure?: NuvexError }
  | { readonly type: 'opening' }
  /** The guest is signed in: whoever shows this bloc restarts the app. */
  | { readonly type: 'opened' };

export class AnonUserBloc extends Bloc<AnonUserEvent, AnonUserState> {
  constructor() {
    super({ type: 'asking' });
    this.add({ type: 'initial' });
  }

  protected override handle(event: AnonUserEvent): Promise<void> {
    return event.type === 'initial' ? this.#ask() : this.#open();
  }

  async #ask(): Promise<void> {
    this.emit({ type: 'asking' });
    const answer = await send('GetAnonUser');
    if (answer.kind === 'success') return this.emit({ type: 'found' });
    if (answer.failure.code === ErrorCode.RecordNotFound) return this.emit({ type: 'none' });
    logRefusal(answer.failure);
    this.emit({ type: 'unknown', failure: answer.failure });
  }

  async #open(): Promise<void> {
    if (this.state.type !== 'found') return;
    this.emit({ type: 'opening' });
    const answer = await send('OpenAnonUser');
    if (answer.kind === 'success') return this.emit({ type: 'opened' });
    logRefusal(answer.failure);
    this.emit({ type: 'found', failure: answer.failure });
  }
}
