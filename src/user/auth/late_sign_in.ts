import { runApplication } from '~/base/run_application.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { AuthTypePB } from '~proto/user_pb.ts';
import { userProfileKey } from '../user_profile.ts';
import { authServiceKey } from './auth_service.ts';

/**
 * For a sign-in that comes through after the person has turned round. Whoever has gone on as a guest by then stays one:
 * what they are writing would vanish from the screen. Anybody else gets in.
 */
export async function receiveLateSignIn(): Promise<void> {
  const isGuest = services.get(userProfileKey).state?.authenticator === AuthTypePB.Local;
  if (!isGuest) return runApplication();
  // At once after each other: in between the core would refuse what is written.
  const signingOut = services.get(authServiceKey).signOut();
  const guest = await send('OpenAnonUser');
  await signingOut;
  if (guest.kind === 'failure') await runApplication();
}
