import type { WebSocket } from 'ws';
import type { Sessions } from './sessions.ts';

/** A row that was written in one of the cloud's tables. */
export interface Change {
  readonly table: string;
  readonly type: 'INSERT' | 'UPDATE';
  readonly record: Readonly<Record<string, string | number | boolean>>;
}

export const sessionEnded = (uid: number): Change => ({
  table: 'vq_user',
  type: 'UPDATE',
  record: { uid, session_ended: true },
});

/** Which rows an app wants to hear of. */
interface Subscription {
  readonly event: string;
  readonly schema: string;
  readonly table: string;
  /** As "uid=eq.42". */
  readonly filter: string;
}

type Listener = (change: Change) => void;

/** Tells apps and cores of written rows, as long as they are connected. */
export class Changes {
  readonly #sessions: Sessions;
  readonly #listeners = new Map<WebSocket, Listener>();
  #whenHeard: (() => void)[] = [];

  constructor(sessions: Sessions) {
    this.#sessions = sessions;
  }

  tell(change: Change): void {
    for (const listener of this.#listeners.values()) listener(change);
  }

  /** Resolves once somebody listens. */
  async whenHeard(): Promise<void> {
    if (this.#listeners.size === 0) await new Promise<void>((resolve) => this.#whenHeard.push(resolve));
  }

  /** The core of the maker's cloud sends its token first, then hears what concerns its user. */
  connectCore(socket: WebSocket): void {
    const send = ({ table, type, record }: Change) =>
      socket.send(JSON.stringify({ schema: 'public', table, eventType: type, new: record, old: {} }));
    socket.once('message', (token) => {
      const person = this.#sessions.personOf(String(token));
      if (!person) return send(sessionEnded(0));
      this.#listen(socket, (change) => {
        if (change.record.uid === person.uid) send(change);
      });
    });
  }

  /** An app joins a channel with its subscriptions. Messages are lists: [joinRef, ref, topic, event, payload]. */
  connectApp(socket: WebSocket): void {
    socket.on('message', (message) => {
      const [joinRef, ref, topic, event, payload] = JSON.parse(String(message));
      const reply = (response: object) =>
        socket.send(JSON.stringify([joinRef, ref, topic, 'phx_reply', { status: 'ok', response }]));
      switch (event) {
        case 'phx_join': {
          const wanted: Subscription[] = payload.config.postgres_changes;
          // The client takes 0 for no id.
          const subscriptions = wanted.map((subscription, index) => ({ ...subscription, id: index + 1 }));
          reply({ postgres_changes: subscriptions });
          this.#listen(socket, (change) => {
            const ids = subscriptions.filter((wanted) => wants(wanted, change)).map(({ id }) => id);
            const data = rowMessage(change);
            if (ids.length)
              socket.send(JSON.stringify([null, null, topic, 'postgres_changes', { ids, data }]));
          });
          break;
        }
        case 'phx_leave':
          this.#listeners.delete(socket);
          reply({});
          break;
        case 'heartbeat':
          reply({});
      }
    });
  }

  #listen(socket: WebSocket, listener: Listener): void {
    this.#listeners.set(socket, listener);
    socket.on('close', () => this.#listeners.delete(socket));
    for (const resolve of this.#whenHeard) resolve();
    this.#whenHeard = [];
  }
}

function wants({ event, table, filter }: Subscription, { type, table: written, record }: Change): boolean {
  const [column, value] = filter.split('=eq.');
  return event === type && table === written && String(record[column!]) === value;
}

const rowMessage = ({ table, type, record }: Change) => ({
  schema: 'public',
  table,
  type,
  commit_timestamp: new Date().toISOString(),
  columns: Object.entries(record).map(([name, value]) => ({ name, type: columnTypes[typeof value] })),
  record,
  old_record: {},
  errors: null,
});

const columnTypes: Readonly<Record<string, string>> = { string: 'text', number: 'int8', boolean: 'bool' };
