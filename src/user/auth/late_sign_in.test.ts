/*
 * Checks what becomes of a sign-in whose `SignUpBloc` is closed before the answer is dealt with,
 * using the real `CoreAuthService` on top of a core in memory. Each case sets who is using the app
 * by then. The outcome is read in two places: the events that the core was asked for, in their
 * order, and the calls of the `restart` mock.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { runApplicationKey } from '~/base/run_application.ts';
import { services } from '~/base/services.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import { CoreInMemory } from '../testing/core_in_memory.ts';
import { userProfileKey } from '../user_profile.ts';
import { authServiceKey } from './auth_service.ts';
import { CoreAuthService } from './core_auth_service.ts';
import { SignUpBloc } from './sign_up_bloc.ts';

const restart = vi.fn(async () => {});
let core: CoreInMemory;
beforeEach(async () => {
  restart.mockClear();
  await services.reset();
  core = await CoreInMemory.start();
  for (const event of ['SignInWithEmailPassword', 'SignOut', 'OpenAnonUser'] as const) core.answer(event);
  services.register(runApplicationKey, () => restart);
  services.register(authServiceKey, () => new CoreAuthService(AuthTypePB.Supabase));
});

test.each([
  ['a guest who has gone on writing stays one', AuthTypePB.Local, ['SignOut', 'OpenAnonUser'], 0],
  ['anybody else gets in', undefined, [], 1],
])('a sign-in comes through after one has gone back: %s', async (_, authenticator, undoing, restarts) => {
  if (authenticator !== undefined) services.get(userProfileKey).know({ authenticator } as UserProfilePB);
  const bloc = new SignUpBloc();
  bloc.add({ type: 'emailChanged', email: 'ada@s.org' });
  bloc.add({ type: 'passwordChanged', password: 'topsecret' });
  bloc.add({ type: 'signInWithUserEmailAndPassword' });
  // The sign-in has to be still on its way here: only when `#submit` finds `isClosed` true after
  // its wait does it hand over to `receiveLateSignIn`.
  await bloc.close();
  const asked = () => core.requests.map(({ event }) => event);
  await expect.poll(asked).toEqual(['SignInWithEmailPassword', ...undoing]);
  await expect.poll(() => restart.mock.calls).toHaveLength(restarts);
});
