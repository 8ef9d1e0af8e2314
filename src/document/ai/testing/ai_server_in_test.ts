import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';

export interface Question {
  readonly path: string;
  readonly key: string | undefined;
  // biome-ignore lint/suspicious/noExplicitAny: tests read what they have sent
  readonly body: any;
}

type Respond = (response: ServerResponse, question: Question) => unknown;

/** A small server on this machine that answers as the services do, and lets any page ask. */
export class AIServerInTest {
  readonly asked: Question[] = [];
  respond: Respond = (response) => response.end();
  readonly #server = createServer((request, response) => void this.#answer(request, response));

  async open(): Promise<string> {
    await new Promise<void>((resolve) => this.#server.listen(0, '127.0.0.1', resolve));
    return `http://127.0.0.1:${(this.#server.address() as AddressInfo).port}/`;
  }

  async close(): Promise<void> {
    const closed = new Promise((resolve) => this.#server.close(resolve));
    this.#server.closeAllConnections();
    await closed;
  }

  async #answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    response.setHeader('access-control-allow-origin', '*');
    response.setHeader('access-control-allow-headers', 'authorization, content-type');
    if (request.method === 'OPTIONS') return void response.end();
    const parts: Buffer[] = [];
    for await (const part of request) parts.push(part);
    const text = Buffer.concat(parts).toString();
    const question = {
      path: request.url!,
      key: request.headers.authorization,
      body: text ? JSON.parse(text) : undefined,
    };
    this.asked.push(question);
    await this.respond(response, question);
  }
}

/** One piece of a text, as an event of the stream. */
export const pieceOf = (text: string): string =>
  `data: ${JSON.stringify({ choices: [{ text, index: 0, finish_reason: null }] })}\n\n`;

/** Sends the pieces one after the other, so that each arrives by itself. */
export async function sendPieces(
  response: ServerResponse,
  ...pieces: (string | Uint8Array)[]
): Promise<void> {
  response.writeHead(200, { 'content-type': 'text/event-stream' });
  for (const piece of pieces) {
    response.write(piece);
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  response.end();
}
