import { equals } from '~/base/equals.ts';
import { runApplication } from '~/base/run_application.ts';
import { services } from '~/base/services.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { authServiceKey } from '~/user/auth/auth_service.ts';
import { readServer, type Server, storeServer } from '~/user/cloud/cloud_settings.ts';
import { isLocalUser } from '~/user/user_profile.ts';

/**
 * Starts the app afresh with that server. Whoever has an account on another one signs out there first: its tokens are
 * nobody else's business. Guests stay, with their pages.
 */
export async function changeServer(server: Server): Promise<void> {
  const isOther = !equals(server, await readServer());
  if (isOther && !isLocalUser()) {
    const signedOut = await runCommand(services.get(authServiceKey).signOut());
    if (signedOut.kind === 'failure') return;
  }
  await storeServer(server);
  await runApplication();
}
