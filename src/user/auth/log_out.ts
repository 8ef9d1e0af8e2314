import { runApplication } from '~/base/run_application.ts';
import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { whileCoreAnswers } from '~/bridge/while_core_answers.ts';
import { whenAllIsDone } from '~/platform/ask_before_closing.ts';
import { authServiceKey } from './auth_service.ts';

/** Signs out and starts the app afresh. After a failure the user is still signed in, and nothing restarts. */
export async function logOut(): Promise<CoreResult<void>> {
  const answer = await signOut();
  if (answer.kind === 'success') void runApplication();
  return answer;
}

/** What is still on its way into the pages, such as a long paste, comes first: the core would refuse the rest of it. */
export async function signOut(): Promise<CoreResult<void>> {
  await whileCoreAnswers(whenAllIsDone());
  return services.get(authServiceKey).signOut();
}
