import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { WebSocketServer } from 'ws';
import { AccountServer, type Answer, type Question } from './accounts.ts';
import { type Change, Changes, sessionEnded } from './changes.ts';
import { People, type Person } from './people.ts';
import { Sessions } from './sessions.ts';

/**
 * Stands in for the maker's cloud and for a Supabase project, at one address and with the same people. All of it is
 * in memory, and it listens on this device only.
 */
export class CloudServer {
  readonly people = new People();
  readonly #sessions = new Sessions();
  readonly #accounts = new AccountServer(this.people, this.#sessions);
  readonly #changes = new Changes(this.#sessions);
  readonly #sockets = new WebSocketServer({ noServer: true });
  /** Takes all questions and answers none, as a server does that is overloaded. */
  hangs = false;
  #port: number;
  #server: Server | undefined;

  private constructor(port: number) {
    this.#port = port;
  }

  static async open(port = 0): Promise<CloudServer> {
    const server = new CloudServer(port);
    await server.goOnline();
    return server;
  }

  get address(): string {
    return `http://127.0.0.1:${this.#port}`;
  }

  /** Every token and code that ever went out. */
  get handedOut(): readonly string[] {
    return this.#sessions.handedOut;
  }

  /** From now on nobody is let in; those who are stay. */
  set refuses(refuses: boolean) {
    this.#accounts.refuses = refuses;
  }

  /** From now on whoever signs up has to open a link first, which this function gets. */
  set onMail(onMail: AccountServer['onMail']) {
    this.#accounts.onMail = onMail;
  }

  async goOnline(): Promise<void> {
    const server = createServer((request, response) => {
      this.#serve(request, response).catch((error) => {
        console.error(error);
        response.writeHead(500).end();
      });
    });
    server.on('upgrade', (request, socket, head) => {
      this.#sockets.handleUpgrade(request, socket, head, (webSocket) => {
        if (request.url === '/ws') this.#changes.connectCore(webSocket);
        else this.#changes.connectApp(webSocket);
      });
    });
    await new Promise<void>((resolve, reject) => {
      server.once('error', reject);
      server.listen(this.#port, '127.0.0.1', resolve);
    });
    this.#port = (server.address() as AddressInfo).port;
    this.#server = server;
  }

  /** Ends also what is on its way. */
  async goOffline(): Promise<void> {
    const server = this.#server!;
    const ends: Promise<unknown>[] = [new Promise((resolve) => server.close(resolve))];
    for (const socket of this.#sockets.clients) {
      ends.push(once(socket, 'close'));
      socket.terminate();
    }
    server.closeAllConnections();
    await Promise.all(ends);
  }

  /** Another device of that person writes a row, and everybody who listens hears of it. */
  async write(change: Change): Promise<void> {
    await this.#changes.whenHeard();
    this.#changes.tell(change);
  }

  /** Signs the person out on all devices. */
  async endSessions(person: Person): Promise<void> {
    await this.#changes.whenHeard();
    this.#sessions.end(person);
    this.#changes.tell(sessionEnded(person.uid));
  }

  async #serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    response.setHeader('access-control-allow-origin', '*');
    response.setHeader(
      'access-control-allow-headers',
      request.headers['access-control-request-headers'] ?? '',
    );
    response.setHeader('access-control-allow-methods', 'GET, POST, PATCH');
    if (this.hangs) return;
    if (request.method === 'OPTIONS') return void response.writeHead(204).end();

    const answer = this.#answer({
      url: new URL(request.url!, this.address),
      method: request.method!,
      accessToken: request.headers.authorization?.replace('Bearer ', ''),
      body: await bodyOf(request),
    });
    if ('location' in answer) response.writeHead(302, { location: answer.location }).end();
    else if ('html' in answer) response.writeHead(200, { 'content-type': 'text/html' }).end(answer.html);
    else {
      response.writeHead(answer.status ?? 200, { 'content-type': 'application/json' });
      response.end(JSON.stringify(answer.json));
    }
  }

  #answer(question: Question): Answer {
    const { pathname } = question.url;
    if (pathname === '/') return { html: 'A cloud on this machine' };
    if (pathname === '/rest/v1/vq_user') return this.#answerForTable(question);
    const [, path] = /^(?:\/gotrue|\/auth\/v1)(\/.*)$/.exec(pathname) ?? [];
    return (path && this.#accounts.answer(path, question)) || { status: 404, json: { message: pathname } };
  }

  /** A core reads who has signed in, and writes the sign of an account's secret. */
  #answerForTable({ url, method, accessToken, body }: Question): Answer {
    const wanted = (column: string) => url.searchParams.get(column)?.replace('eq.', '') ?? null;
    const person =
      this.#sessions.personOf(accessToken) ??
      this.people.find('uuid', wanted('uuid')) ??
      this.people.find('email', wanted('email'));
    if (!person) return { status: 401, json: { message: 'Nobody has signed in.' } };
    if (method === 'PATCH') person.encryption_sign = body.encryption_sign ?? '';
    return { json: person };
  }
}

async function bodyOf(request: IncomingMessage): Promise<Question['body']> {
  const json = await text(request);
  return json ? JSON.parse(json) : {};
}
