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
  const { protocol, hostname, origin, pathname } = new URL(text);
  const isLoopback = hostname === 'localhost' || hostname === '[::1]' || /^127(\.\d+){3}$/.test(hostname);
  if (protocol !== 'https:' && !(protocol === 'http:' && isLoopback)) return undefined;
  return `${origin}${pathname.replace(/\/*$/, '/')}`;
}
