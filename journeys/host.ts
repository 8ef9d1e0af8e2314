import { createReadStream, existsSync } from 'node:fs';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';

const types: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
  '.woff2': 'font/woff2',
  '.json': 'application/json',
  '.webmanifest': 'application/manifest+json',
};

/** A web server with the habits and the faults of real ones. */
export class Host {
  /** Holds the files that are served. */
  folder: string;
  /** Leads from /index.html to /, as many hosts do. */
  shortensAddresses = false;
  /** Answers an address that names no file with the app; else with 404. */
  answersUnknown = true;
  /** Files that are answered with an error. */
  failing: RegExp | undefined;
  /** How often each address was asked for. */
  readonly asked = new Map<string, number>();
  #port = 0;
  #server: Server | undefined;
  #held: { pattern: RegExp; whenReached: () => void; end: Promise<void> } | undefined;

  private constructor(folder: string) {
    this.folder = folder;
  }

  static async open(folder: string): Promise<Host> {
    const host = new Host(folder);
    await host.goOnline();
    return host;
  }

  get address(): string {
    return `http://127.0.0.1:${this.#port}`;
  }

  async goOnline(): Promise<void> {
    const server = createServer((request, response) => void this.#answer(request, response));
    await new Promise<void>((resolve) => server.listen(this.#port, '127.0.0.1', resolve));
    this.#port = (server.address() as AddressInfo).port;
    this.#server = server;
  }

  /** Ends also what is on its way. */
  async goOffline(): Promise<void> {
    const server = this.#server!;
    const closed = new Promise((resolve) => server.close(resolve));
    server.closeAllConnections();
    await closed;
  }

  /** A slow line: files of this kind stay under way until `goOn` is called. `reached` tells of the first. */
  hold(pattern: RegExp): { reached: Promise<void>; goOn: () => void } {
    let goOn = () => {};
    const end = new Promise<void>((resolve) => {
      goOn = resolve;
    });
    const reached = new Promise<void>((whenReached) => {
      this.#held = { pattern, whenReached, end };
    });
    return { reached, goOn };
  }

  async #answer({ url = '/' }: IncomingMessage, response: ServerResponse): Promise<void> {
    const { pathname } = new URL(url, this.address);
    this.asked.set(pathname, (this.asked.get(pathname) ?? 0) + 1);
    if (this.#held?.pattern.test(pathname)) {
      this.#held.whenReached();
      await this.#held.end;
    }
    if (this.failing?.test(pathname)) return void response.writeHead(500).end();
    if (this.shortensAddresses && pathname === '/index.html') {
      return void response.writeHead(301, { location: '/' }).end();
    }
    const isFile = pathname !== '/' && existsSync(join(this.folder, pathname));
    if (!isFile && pathname !== '/' && !this.answersUnknown) return void response.writeHead(404).end();
    const file = isFile ? pathname : '/index.html';
    response.writeHead(200, {
      'content-type': types[extname(file)] ?? 'application/octet-stream',
      // Also for a page that stands in for a missing file: many servers go by the address.
      'cache-control': pathname.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-cache',
    });
    createReadStream(join(this.folder, file)).pipe(response);
  }
}
