import { equals } from '~/base/equals.ts';
import { runApplication } from '~/base/run_application.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { signOut } from '~/user/auth/log_out.ts';
import { readServer, type Server, storeServer } from '~/user/cloud/cloud_settings.ts';
import { isLocalUser } from '~/user/user_profile.ts';

/** Whether a change to this server needs a sign-out: an account's tokens must not be sent to another server. */
export const endsSession = async (server: Server): Promise<boolean> =>
  !isLocalUser() && !equals(server, await readServer());

/** Starts the app afresh with that server. Guests stay, with their pages. */
export async function changeServer(server: Server): Promise<void> {
  if (await endsSession(server)) {
    const signedOut = await runCommand(signOut());
    if (signedOut.kind === 'failure') return;
  }
  await storeServer(server);
  await runApplication();
}
