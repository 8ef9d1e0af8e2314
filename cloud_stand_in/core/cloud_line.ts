import type { SdkConfig } from '~/bridge/core_initialisation.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { refuse } from '../../local_core/engine/refusal.ts';
import type { Person } from '../server/people.ts';

/** Somebody whom either their token names or a value that only they have. */
export type Who = { token: string } | { uuid: string } | { email: string };

const beforeNextTry = 1000;

/** The core's way to the server that the app has named. */
export class CloudLine {
  #config: SdkConfig | undefined;
  #token = '';
  #socket: WebSocket | undefined;
  /** Gets each change that the server tells of, as JSON. */
  onChange: (json: string) => void = () => {};

  /** Called at each start of the app, which may have chosen another server. */
  configure(config: SdkConfig): void {
    this.#config = config;
    this.listen('');
  }

  /** Empty when the app has named no server. */
  get serverUrl(): string {
    const { supabase_config: project, velquist_cloud_config: cloud } = this.#config!;
    return cloud.base_url || project.url;
  }

  get signInPage(): URL {
    const { gotrue_url: url } = this.#config!.velquist_cloud_config;
    if (!url) refuse(ErrorCode.InvalidAuthConfig, 'No server is set.');
    return new URL(`${url}/authorize`);
  }

  /** The cloud's record of somebody, after a change if there is one. */
  async askFor(who: Who, change?: Partial<Person>): Promise<Person> {
    const url = new URL(`${this.serverUrl}/rest/v1/vq_user`);
    const headers = new Headers();
    if ('token' in who) headers.set('authorization', `Bearer ${who.token}`);
    else for (const [column, value] of Object.entries(who)) url.searchParams.set(column, `eq.${value}`);
    let response: Response;
    try {
      response = await fetch(url, {
        headers,
        ...(change && { method: 'PATCH', body: JSON.stringify(change) }),
      });
    } catch {
      refuse(ErrorCode.HttpError, "The server can't be reached. Check your connection, then try again.");
    }
    if (!response.ok) refuse(ErrorCode.UserUnauthorized, "The server didn't let you in. Please try again.");
    return response.json();
  }

  /** Hears of changes to what the token's owner has, until it is called again. */
  listen(token: string): void {
    if (token === this.#token && this.#socket) return;
    this.#token = token;
    this.#socket?.close();
    this.#socket = undefined;
    if (token) this.#connect();
  }

  #connect(): void {
    const socket = new WebSocket(this.#config!.velquist_cloud_config.ws_base_url);
    this.#socket = socket;
    socket.addEventListener('open', () => socket.send(this.#token));
    socket.addEventListener('message', ({ data }) => this.onChange(data));
    socket.addEventListener('close', () => {
      setTimeout(() => {
        if (socket === this.#socket) this.#connect();
      }, beforeNextTry);
    });
  }
}
