import type { RealtimeChannel } from '@supabase/realtime-js';
import { describeError } from '~/base/describe_error.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { logError, logLevel0 } from '~/bridge/log.ts';
import { listen } from '~/bridge/notifications.ts';
import { AuthStatePB, AuthTypePB } from '~proto/user_pb.ts';
import { authServiceKey } from '../auth_service.ts';
import type { SupabaseClient } from './supabase_client.ts';

const contents = ['document', 'folder', 'database', 'database_row', 'w_database'];

/** What the person's other devices write: new parts of their pages, and changes of themselves. */
const tables = [
  ...contents.map((content) => ({ event: 'INSERT', table: `vq_collab_update_${content}` }) as const),
  { event: 'UPDATE', table: 'vq_user' } as const,
];

/** Hands the core what changes in the cloud: the core can't listen there itself. */
export class SupabaseRealtimeRelay {
  readonly #realtime: SupabaseClient['realtime'];
  readonly #stop: () => void;
  #userId: bigint | undefined;
  #channel: RealtimeChannel | undefined;
  #isEnded = false;

  constructor({ realtime }: Pick<SupabaseClient, 'realtime'>) {
    this.#realtime = realtime;
    this.#stop = listen('auth_state_change_notification', {
      UserAuthStateChanged: (change) => {
        if (change.kind === 'success' && change.value.state === AuthStatePB.AuthStateSignIn)
          void this.start();
      },
    });
  }

  /** Follows the changes of whoever is signed in, once. Without an account in the cloud there are none. */
  readonly start = async (): Promise<void> => {
    const user = await services.get(authServiceKey).getUser();
    // Who signs in may restart the app: the next launch has a relay of its own.
    if (this.#isEnded || user.kind === 'failure') return;
    const { id: userId, authenticator } = user.value;
    const id = authenticator === AuthTypePB.Supabase ? userId : undefined;
    if (id === this.#userId) return;
    this.#userId = id;
    if (this.#channel) await this.#realtime.removeChannel(this.#channel);
    if (id !== undefined && id === this.#userId) this.#listenFor(id);
  };

  dispose(): void {
    this.#isEnded = true;
    this.#stop();
    this.#userId = undefined;
  }

  #listenFor(id: bigint): void {
    logLevel0('Start listening supabase table changes');
    const channel = this.#realtime.channel('table-db-changes');
    for (const { event, table } of tables) {
      // The client has one signature for each event.
      const filter = { event: event as 'INSERT', schema: 'public', table, filter: `uid=eq.${id}` };
      channel.on('postgres_changes', filter, forward);
    }
    this.#channel = channel.subscribe((status, error) =>
      logLevel0(`subscribe channel statue: ${status}, err: ${error ? error.name : 'null'}`),
    );
  }
}

async function forward(change: object): Promise<void> {
  try {
    await send('PushRealtimeEvent', { jsonStr: JSON.stringify(change) });
  } catch (error) {
    logError(`A change of the cloud can't be passed on: ${describeError(error)}`);
  }
}
