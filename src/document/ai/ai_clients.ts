/*
 * Pairs the address of an AI server with the person's own key for it, anew for each client.
 */
import { services } from '~/base/services.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { userProfileKey } from '~/user/user_profile.ts';
import { openAIServer, stabilityAIServer } from './ai_servers.ts';
import { type AIClient, AIError } from './ask_server.ts';

export const openAIClient = (): Promise<AIClient> => clientFor(openAIServer, 'openaiKey');
export const stabilityAIClient = (): Promise<AIClient> => clientFor(stabilityAIServer, 'stabilityAiKey');

/** The key is read for each request, and kept nowhere. */
async function clientFor(server = '', key: 'openaiKey' | 'stabilityAiKey'): Promise<AIClient> {
  const profile = services.get(userProfileKey);
  // Loading can end without a state, so the next line looks again and turns that into an error
  // people can read.
  if (!profile.state) await profile.load();
  if (!profile.state) throw new AIError(t('document.plugins.autoGeneratorCantGetOpenAIKey'));
  return { server, apiKey: profile.state[key] };
}
