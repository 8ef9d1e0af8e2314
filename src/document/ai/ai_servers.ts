import { isPrivateLine } from '~/platform/private_line.ts';

/**
 * The servers that the build names. Without an address nothing offers AI, and nothing is asked. Both take the key of
 * the person who asks.
 */
export const openAIServer = serverAddress(import.meta.env.VITE_OPENAI_URL);
export const stabilityAIServer = serverAddress(import.meta.env.VITE_STABILITY_AI_URL);
export const openAIModel: string = import.meta.env.VITE_OPENAI_MODEL ?? '';

/** Texts come from a model that the build names, too. */
export const hasWritingAI = openAIServer !== undefined && openAIModel !== '';

/**
 * Undefined where a key could be read on its way: it goes by https only, or stays on this device. The address ends in
 * a slash, so that paths can be put behind it.
 */
export function serverAddress(text = ''): string | undefined {
  if (!URL.canParse(text)) return undefined;
  const address = new URL(text);
  return isPrivateLine(address) ? `${address.origin}${address.pathname.replace(/\/*$/, '/')}` : undefined;
}
