import { runApplication } from '~/base/run_application.ts';
import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { authServiceKey } from './auth_service.ts';

/** Signs out and starts the app afresh. After a failure the user is still signed in, and nothing restarts. */
export async function logOut(): Promise<CoreResult<void>> {
  const answer = await services.get(authServiceKey).signOut();
  if (answer.kind === 'success') void runApplication();
  return answer;
}
