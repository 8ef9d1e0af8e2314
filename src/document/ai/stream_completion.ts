import { createParser } from 'eventsource-parser';
import { type AIClient, askServer, failureIn, heard, noAnswer, parsed } from './ask_server.ts';
import { Patience } from './patience.ts';

interface CompletionOptions {
  readonly model: string;
  /** Ends the request when the answer isn't wanted any more; the end is then thrown. */
  readonly signal: AbortSignal;
}

/**
 * The server's answer to the prompt, piece by piece as it comes. All of it is plain text, without the line breaks that
 * stand before its first word. Throws an `AIError` when it can't be had, also after some of it has come.
 */
export async function* streamCompletion(
  client: AIClient,
  prompt: string,
  { model, signal }: CompletionOptions,
): AsyncGenerator<string, void, void> {
  const patience = new Patience(signal);
  try {
    const question = { model, prompt, suffix: null, max_tokens: 2048, temperature: 0.3, stream: true };
    const answer = await askServer(client, 'v1/completions', question, patience.signal);
    let hasBegun = false;
    for await (const event of eventsOf(answer, patience)) {
      if (event === '[DONE]') break;
      const json = parsed(event);
      const failure = failureIn(json, client.apiKey);
      if (failure) throw failure;
      const text = json?.choices?.[0]?.text;
      const shown = typeof text !== 'string' ? '' : hasBegun ? text : text.replace(/^[\r\n]+/, '');
      if (!shown) continue;
      hasBegun = true;
      yield shown;
    }
    // A page of HTML has no events either.
    if (!hasBegun) throw noAnswer();
  } finally {
    patience.end();
  }
}

/** What each event of the answer holds. */
async function* eventsOf({ body }: Response, patience: Patience): AsyncGenerator<string, void, void> {
  if (!body) return;
  const events: string[] = [];
  const parser = createParser({ onEvent: ({ data }) => events.push(data) });
  // A letter may be cut where one piece ends and the next begins.
  const reader = body.pipeThrough(new TextDecoderStream('utf-8', { fatal: true })).getReader();
  for (let isOver = false; !isOver; ) {
    const { done, value = '' } = await heard(reader.read(), patience.signal);
    patience.renew();
    isOver = done;
    // The last event may lack the empty line that ends it.
    parser.feed(done ? '\n\n' : value);
    yield* events.splice(0);
  }
}
