/*
 * Covers the ways in that need no form: guests made by `CoreAuthService`, the way back to an
 * earlier guest through `AnonUserBloc`, and how `SignInBloc` shows an outcome. The first two run
 * against a core in memory, which is started afresh for each test and can be told to refuse an
 * event. `SignInBloc` gets a service whose promises the test settles by hand. As the blocs move on
 * asynchronously, `until` holds a test back until the state that its next step needs is there.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import type { Bloc } from '~/base/bloc.ts';
import { makeFailure, makeSuccess } from '~/base/result.ts';
import { services } from '~/base/services.ts';
import { type CoreResult, makeNuvexError } from '~/bridge/dispatch.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import { CoreInMemory } from '../testing/core_in_memory.ts';
import { AnonUserBloc } from './anon_user_bloc.ts';
import type { AuthService } from './auth_service.ts';
import { CoreAuthService } from './core_auth_service.ts';
import { SignInBloc } from './sign_in_bloc.ts';

let core: CoreInMemory;
beforeEach(async () => {
  await services.reset();
  core = await CoreInMemory.start();
});

/**
 * Resolves with the first state that fits. The check also runs once by itself, as the bloc may be
 * in that state already and never change again. Nothing rejects here, so a state that doesn't come
 * shows up as a test that times out.
 */
const until = <State>(bloc: Bloc<never, State>, isMeant: (state: State) => boolean): Promise<State> =>
  new Promise((resolve) => {
    const check = () => isMeant(bloc.state) && resolve(bloc.state);
    bloc.subscribe(check);
    check();
  });

test('guests are local, and each has an address and a password of its own', async () => {
  const service = new CoreAuthService(AuthTypePB.VelquistCloud);
  const first = await service.signUpAsGuest();
  const second = await service.signUpAsGuest();
  expect([first.kind, second.kind]).toEqual(['success', 'success']);
  const [a, b] = core.requestsOf('SignUp');
  expect(a).toMatchObject({ authType: AuthTypePB.Local, deviceId: 'test_device_id', name: 'Guest' });
  expect(a?.email).not.toBe(b?.email);
  expect(a?.password).not.toBe(b?.password);
});

describe('starting without an account', () => {
  test('a fresh device has no guest; after a sign-out the same guest comes back', async () => {
    const fresh = new AnonUserBloc();
    expect(fresh.state.type).toBe('asking');
    await until(fresh, ({ type }) => type === 'none');

    const service = new CoreAuthService(AuthTypePB.Local);
    const guest = await service.signUpAsGuest();
    await service.signOut();

    const returning = new AnonUserBloc();
    await until(returning, ({ type }) => type === 'found');
    returning.add({ type: 'openAnonUser' });
    await until(returning, ({ type }) => type === 'opened');
    // The same id proves that the earlier guest was opened, not a new one made.
    expect(await service.getUser()).toMatchObject({
      value: { id: (guest as { value: UserProfilePB }).value.id },
    });
  });

  test('while it is unknown whether there is a guest, none may be made', async () => {
    core.refuse('GetAnonUser', ErrorCode.RocksdbIOError);
    const bloc = new AnonUserBloc();
    await until(bloc, ({ type }) => type === 'unknown');
    expect(bloc.state).toMatchObject({ failure: { msg: 'No GetAnonUser.' } });
    core.allow('GetAnonUser');
    // The same bloc can ask again: now that the core answers, `unknown` gives way to `none`.
    bloc.add({ type: 'initial' });
    await until(bloc, ({ type }) => type === 'none');
  });

  test('a guest who can not be opened is not reported as opened', async () => {
    const service = new CoreAuthService(AuthTypePB.Local);
    await service.signUpAsGuest();
    await service.signOut();
    core.refuse('OpenAnonUser', ErrorCode.RocksdbIOError);
    const bloc = new AnonUserBloc();
    await until(bloc, ({ type }) => type === 'found');
    bloc.add({ type: 'openAnonUser' });
    // The bloc is in `found` before the event, too, so waiting for that type would resolve at once
    // with the old state. Only `failure` tells the new one apart.
    expect(await until(bloc, (state) => 'failure' in state)).toMatchObject({ type: 'found' });
  });
});

describe('SignInBloc', () => {
  /** A service whose sign-ins end when the test says so. */
  function heldService() {
    // Each sign-in that starts leaves its resolver here, so the length counts the sign-ins and
    // `finishes[0]` ends the first.
    const finishes: ((result: CoreResult<UserProfilePB>) => void)[] = [];
    const wait = () => new Promise<CoreResult<UserProfilePB>>((finish) => finishes.push(finish));
    return { finishes, service: { signUpAsGuest: wait, signInWithOAuth: wait } as unknown as AuthService };
  }
  const user = makeSuccess({ name: 'Ada' } as UserProfilePB);

  // The first two codes belong to a field, which gets the message alone. The third belongs to
  // none, so the whole result goes into `successOrFail`.
  test.each([
    [ErrorCode.EmailFormatInvalid, { emailError: 'So it is.' }],
    [ErrorCode.PasswordFormatInvalid, { passwordError: 'So it is.' }],
    [ErrorCode.UnsupportedAuthType, { successOrFail: { kind: 'failure' } }],
  ])('a failure %i shows where it belongs', async (code, shown) => {
    const { finishes, service } = heldService();
    const bloc = new SignInBloc(service);
    bloc.add({ type: 'signedInAsGuest' });
    expect(bloc.state).toEqual({ isSubmitting: true });
    finishes[0]?.(makeFailure(makeNuvexError(code, 'So it is.')));
    expect(await until(bloc, ({ isSubmitting }) => !isSubmitting)).toMatchObject(shown);
  });

  test('going back and starting again makes one guest, not two', async () => {
    const { finishes, service } = heldService();
    const bloc = new SignInBloc(service);
    bloc.add({ type: 'signedInAsGuest' });
    bloc.add({ type: 'cancel' });
    expect(bloc.state.isSubmitting).toBe(false);
    bloc.add({ type: 'signedInAsGuest' });
    // `cancel` resets the state but leaves `#guestSignUp` in place. The second request therefore
    // waits for the promise that is already running, and the service is called once.
    expect(finishes).toHaveLength(1);
    finishes[0]?.(user);
    expect((await until(bloc, ({ successOrFail }) => !!successOrFail)).successOrFail).toEqual(user);
  });
});
