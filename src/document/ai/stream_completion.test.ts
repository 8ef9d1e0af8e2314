/*
 * Runs `streamCompletion` against a real HTTP server on this machine. Each test sets
 * `service.respond` to decide how the server behaves, reads the answer, mostly through `ask`, and
 * compares the text, the error and often what the server has recorded in `asked`. A new server is
 * opened before each test, so `asked` starts out empty.
 */
import type { ServerResponse } from 'node:http';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AIError } from './ask_server.ts';
import { streamCompletion } from './stream_completion.ts';
import { AIServerInTest, pieceOf, sendPieces } from './testing/ai_server_in_test.ts';

const apiKey = 'sk-4711';
let service: AIServerInTest;
let server: string;
beforeEach(async () => {
  service = new AIServerInTest();
  server = await service.open();
});
// Connections that a test has left open are cut as well; otherwise closing would wait for them.
afterEach(() => service.close());

interface Asking {
  signal?: AbortSignal;
  key?: string;
}

/** What has come of the answer, and what ended it early. */
async function ask({ signal = new AbortController().signal, key = apiKey }: Asking = {}) {
  const pieces: string[] = [];
  let error: unknown;
  try {
    const client = { server, apiKey: key };
    for await (const piece of streamCompletion(client, 'Hi', { model: 'm', signal })) {
      pieces.push(piece);
    }
  } catch (thrown) {
    // Kept instead of thrown on, so that a test can check the error together with the text that
    // came before it.
    error = thrown;
  }
  return { text: pieces.join(''), error };
}

const done = 'data: [DONE]\n\n';
const umlaut = Buffer.from(pieceOf('grün'));
/**
 * "ü" is the two bytes C3 BC in UTF-8. One past C3 puts the first byte at the end of one piece and
 * BC at the start of the next.
 */
const cut = umlaut.indexOf(0xc3) + 1;

// Each row has a name, the pieces sent and the text expected. In "an answer without an end" the
// last piece lacks its empty line, and "two" comes out only because the parser is fed one when the
// stream is over. In the last row "\n" shrinks to nothing and is skipped, while "\n\n a\n" becomes
// " a\n": leading line breaks go, the space and later breaks stay.
test.each<[string, (string | Uint8Array)[], string]>([
  [
    'each piece',
    [pieceOf('Dear '), pieceOf('neighbors'), pieceOf('\n'), pieceOf('\n'), done],
    'Dear neighbors\n\n',
  ],
  ['a letter that is cut in two', [umlaut.subarray(0, cut), umlaut.subarray(cut), done], 'grün'],
  [
    '"data: " within the text',
    [pieceOf('data: '), pieceOf('a data: [DONE]\n\ndata: b'), done],
    'data: a data: [DONE]\n\ndata: b',
  ],
  ['an answer without an end', [pieceOf('one '), pieceOf('two').trimEnd()], 'one two'],
  ['nothing behind the end', [pieceOf('one'), done, pieceOf('two')], 'one'],
  ['no line breaks before the first word', [pieceOf('\n'), pieceOf('\n\n a\n'), done], ' a\n'],
])('brings %s', async (_, pieces, text) => {
  service.respond = (response) => sendPieces(response, ...pieces);
  expect(await ask()).toEqual({ text, error: undefined });
  expect(service.asked).toEqual([
    {
      path: '/v1/completions',
      key: `Bearer ${apiKey}`,
      body: { model: 'm', prompt: 'Hi', suffix: null, max_tokens: 2048, temperature: 0.3, stream: true },
    },
  ]);
});

const json = (status: number, body: unknown) => (response: ServerResponse) =>
  response.writeHead(status).end(JSON.stringify(body));

// Each row has a name, the server's behavior, a part of the error's message and, where some of the
// answer came first, its text.
test.each<[string, (response: ServerResponse) => unknown, string, string?]>([
  [
    'the server says why',
    json(429, { error: { message: 'Too many words.', code: null } }),
    'Too many words.',
  ],
  ['it quotes the key', json(401, { error: { message: `No such key: ${apiKey}` } }), 'No such key: •••'],
  [
    'it refuses without a word',
    (response) => response.writeHead(502).end('<h1>Bad gateway</h1>'),
    'refused (502)',
  ],
  [
    'a page of HTML comes',
    (response) => response.end('<!doctype html>\n<p>data: Hello</p>'),
    'gave no answer',
  ],
  [
    'it leads elsewhere',
    (response) => response.writeHead(307, { location: '/other' }).end(),
    'gave no answer',
  ],
  ['it hangs up', (response) => response.destroy(), 'gave no answer'],
  [
    'it fails on the way',
    (response) =>
      sendPieces(response, pieceOf('one'), `data: {"error":{"message":"Overloaded ${apiKey}"}}\n\n`),
    'Overloaded •••',
    'one',
  ],
  [
    'the line is lost on the way',
    (response) => {
      response.write(pieceOf('one'));
      // The delay lets "one" arrive before the connection breaks, so that the text before the
      // error can be checked.
      setTimeout(() => response.destroy(), 20);
    },
    'gave no answer',
    'one',
  ],
])('says so when %s', async (_, respond, told, text = '') => {
  service.respond = respond;
  const answer = await ask();
  expect(answer.text).toBe(text);
  expect(answer.error).toBeInstanceOf(AIError);
  expect(String(answer.error)).toContain(told);
  // Exactly one request: the 307 isn't followed, or "/other" would be listed too, and nothing is
  // asked twice.
  expect(service.asked.map(({ path }) => path)).toEqual(['/v1/completions']);
});

test('gives up a server that is silent, before its answer or within', async () => {
  // With these two alone faked, network traffic goes on for real while the clock moves only by
  // `advanceTimersByTime`.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const minutes = 5 * 60_000;
  const open = () =>
    streamCompletion({ server, apiKey }, 'Hi', { model: 'm', signal: new AbortController().signal });
  // Resolves once the question has reached the server, which then leaves it unanswered. Time moves
  // on only after that, so the silence is the server's.
  const reached = new Promise((resolve) => {
    service.respond = resolve;
  });
  const unheard = open().next();
  // Attached before the clock moves, so that the rejection has a handler when it comes.
  const told = expect(unheard).rejects.toThrow('silent');
  await reached;
  vi.advanceTimersByTime(minutes);
  await told;

  service.respond = (response) => response.write(pieceOf('one'));
  const answer = open();
  expect(await answer.next()).toMatchObject({ value: 'one' });
  // The first piece is already read, so this one waits in the midst of the answer.
  const rest = expect(answer.next()).rejects.toThrow('silent');
  vi.advanceTimersByTime(minutes);
  await rest;
  vi.useRealTimers();
});

test('ends the request when nobody wants the answer any more', async () => {
  const control = new AbortController();
  // The test never ends the response itself, so "close" shows that the abort has reached the
  // connection. Without the wait for it below, a request left open would go unnoticed.
  const closed = new Promise((resolve) => {
    service.respond = (response) => {
      response.on('close', resolve);
      response.write(pieceOf('one'));
      setTimeout(() => control.abort(), 20);
    };
  });
  const { error } = await ask({ signal: control.signal });
  // The very reason of the signal is thrown, not an `AIError` around it.
  expect(error).toBe(control.signal.reason);
  await closed;
});

test('sends no key that no header can hold, and doesn’t quote it', async () => {
  // A header's value can't hold a line break, so this key has to be refused before a request goes
  // out.
  const { error } = await ask({ key: 'sk-4711\nsk-4712' });
  expect(String(error)).toContain('settings');
  expect(String(error)).not.toContain('4711');
  expect(service.asked).toEqual([]);
});
