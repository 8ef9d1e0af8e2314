import { t } from '~/ui_kit/translations/index.ts';

/** Whom to ask, and with whose key. It may be empty: one's own server may want none. */
export interface AIClient {
  readonly server: string;
  readonly apiKey: string;
}

/** Its message is a sentence for the person who has asked. */
export class AIError extends Error {
  override readonly name = 'AIError';
}

export const noAnswer = (): AIError => new AIError(t('document.ai.noAnswer'));

/** Sends the JSON to a path of the server. Throws an `AIError` unless the answer is a good one. */
export async function askServer(
  { server, apiKey }: AIClient,
  path: string,
  question: unknown,
  signal: AbortSignal,
): Promise<Response> {
  const key = apiKey.trim();
  // Browsers refuse other letters in a header, and quote them in their error.
  if (!/^[\x21-\x7e]*$/.test(key)) throw new AIError(t('document.ai.wrongKey'));
  const answer = await heard(
    fetch(new URL(path, server), {
      method: 'POST',
      headers: { Authorization: `Bearer ${key}`, 'Content-Type': 'application/json' },
      body: JSON.stringify(question),
      credentials: 'omit',
      referrerPolicy: 'no-referrer',
      // The key is for this address alone.
      redirect: 'error',
      signal,
    }),
    signal,
  );
  if (answer.status === 200) return answer;
  const told = failureIn(parsed(await heard(answer.text(), signal)), key);
  throw told ?? new AIError(t('document.ai.refused', { status: answer.status }));
}

/** What a lost line or a closed one throws becomes a sentence; an end that somebody wanted stays what it is. */
export async function heard<T>(work: Promise<T>, signal: AbortSignal): Promise<T> {
  try {
    return await work;
  } catch {
    signal.throwIfAborted();
    throw noAnswer();
  }
}

/** What the server itself says of its failure, in either of the usual forms. Some servers quote the key. */
// biome-ignore lint/suspicious/noExplicitAny: it checks what it reads
export function failureIn(json: any, apiKey: string): AIError | undefined {
  const message = json?.error?.message ?? json?.message;
  if (typeof message !== 'string' || !message.trim()) return undefined;
  const key = apiKey.trim();
  return new AIError(key ? message.trim().replaceAll(key, '•••') : message.trim());
}

// biome-ignore lint/suspicious/noExplicitAny: whoever reads it checks what it holds
export function parsed(text: string): any {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
