/*
 * Drives `SignUpBloc` as its form would: `type` fills the fields, `signUp` submits them and
 * `isAnswered` waits for the end. The service behind it is a pair of mocks that succeed with
 * `answer` unless a test sets something else before it submits. The tests look at what reaches the
 * service and at which part of the state an outcome lands in. The service has to be registered
 * before the bloc is made, since the bloc fetches it on construction.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { makeFailure, makeSuccess } from '~/base/result.ts';
import { services } from '~/base/services.ts';
import { textOf } from '~/base/text_of.ts';
import { makeNuvexError } from '~/bridge/dispatch.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';
import { type AuthService, authServiceKey } from './auth_service.ts';
import { SignUpBloc } from './sign_up_bloc.ts';

const answer = makeSuccess({ name: 'Ada' } as UserProfilePB);
const service = { signIn: vi.fn<AuthService['signIn']>(), signUp: vi.fn<AuthService['signUp']>() };
let bloc: SignUpBloc;

beforeEach(async () => {
  // This takes away the answers that the last test has set as well as the recorded calls, so the
  // defaults have to follow it.
  vi.resetAllMocks();
  service.signIn.mockResolvedValue(answer);
  service.signUp.mockResolvedValue(answer);
  await services.reset();
  services.register(authServiceKey, () => service as Partial<AuthService> as AuthService);
  bloc = new SignUpBloc();
});

const type = (email: string, password: string, again = '') => {
  bloc.add({ type: 'emailChanged', email });
  bloc.add({ type: 'passwordChanged', password });
  bloc.add({ type: 'repeatPasswordChanged', password: again });
};
const signUp = () => bloc.add({ type: 'signUpWithUserEmailAndPassword' });
/**
 * This holds before a submission, too, so it says something only after one: `#submit` sets
 * `isSubmitting` before it first waits.
 */
const isAnswered = () => expect.poll(() => bloc.state.isSubmitting).toBe(false);

// The rows go down the form, and only the first mistake is shown: with all three fields empty, the
// address is complained about and the password isn't yet.
test.each([
  ['', '', '', { emailError: 'Enter your email', passwordError: undefined }],
  ['ada@s.org', '', '', { passwordError: 'Enter a password', repeatPasswordError: undefined }],
  ['ada@s.org', 'topsecret', '', { repeatPasswordError: 'Repeat the password' }],
  ['ada@s.org', 'topsecret', 'topsecre', { repeatPasswordError: 'The two passwords are not the same' }],
])('"%s" with the passwords "%s" and "%s" isn’t sent', (email, password, again, shown) => {
  type(email, password, again);
  signUp();
  expect(bloc.state).toMatchObject({ isSubmitting: false, ...shown });
  expect(service.signUp).not.toHaveBeenCalled();
  // Both passwords used above begin with these letters, so one check finds either of them.
  expect(textOf(bloc.state)).not.toContain('topsecre');
});

// One has no @, one has nothing after it, and one has a blank inside, which trimming the edges
// leaves there.
test.each(['ada', 'ada@', 'ada lo@s.org'])('no account is made for the address "%s"', (email) => {
  type(email, 'topsecret', 'topsecret');
  signUp();
  expect(bloc.state).toMatchObject({ isSubmitting: false, emailError: 'This is not an email address' });
  expect(service.signUp).not.toHaveBeenCalled();
});

test('a sign-in that breaks ends with a sentence', async () => {
  // The promise rejects instead of resolving with a failure. Without `endInWords`, `#submit` would
  // stop at its `await` and `isSubmitting` would stay true.
  service.signIn.mockRejectedValue(new DOMException('https://somebody.org', 'QuotaExceededError'));
  type('ada@s.org', 'topsecret');
  bloc.add({ type: 'signInWithUserEmailAndPassword' });
  await isAnswered();
  expect(bloc.state.successOrFail).toMatchObject({ failure: { msg: expect.stringContaining('try again') } });
});

test('whoever mends the first password instead of the repeated one is no longer told that they differ', () => {
  type('ada@s.org', 'topsecre', 'topsecret');
  signUp();
  expect(bloc.state.repeatPasswordError).toBeDefined();
  // This event clears `passwordError` only. The complaint about the repeated password goes with
  // the next submission, which empties all three errors before it sets a new one.
  bloc.add({ type: 'passwordChanged', password: 'topsecret' });
  signUp();
  expect(bloc.state).toMatchObject({ isSubmitting: true, repeatPasswordError: undefined });
});

test('an account is made once, however often one taps', async () => {
  type('ada@s.org', 'topsecret', 'topsecret');
  signUp();
  // The second tap finds `isSubmitting` true and returns before it gets to the service.
  signUp();
  await isAnswered();
  expect(service.signUp.mock.calls).toEqual([['ada@s.org', 'ada@s.org', 'topsecret']]);
  expect(bloc.state.successOrFail).toBe(answer);
});

// `AwaitingEmailConfirmation` is also listed among the refusals for the email field, but for a new
// account `outcomeOf` looks for advice first.
test.each([ErrorCode.EmailAlreadyExists, ErrorCode.AwaitingEmailConfirmation])(
  'whoever gets no new account for the reason %i reads on how to go on until they do',
  async (code) => {
    service.signUp.mockResolvedValue(makeFailure(makeNuvexError(code, 'Sign in.')));
    type('ada@s.org', 'topsecret', 'topsecret');
    signUp();
    await isAnswered();
    expect(bloc.state).toMatchObject({ advice: 'Sign in.', successOrFail: undefined });
    bloc.add({ type: 'adviceTaken' });
    expect(bloc.state).toMatchObject({ advice: undefined, email: 'ada@s.org', password: 'topsecret' });
  },
);

test.each([
  [ErrorCode.EmailFormatInvalid, { emailError: 'No.' }],
  [ErrorCode.PasswordNotMatch, { passwordError: 'No.' }],
  [ErrorCode.HttpError, { successOrFail: { kind: 'failure' } }],
])('a refusal %i shows where it belongs, until one types', async (code, shown) => {
  service.signIn.mockResolvedValue(makeFailure(makeNuvexError(code, 'No.')));
  type('ada@s.org', 'topsecret');
  bloc.add({ type: 'signInWithUserEmailAndPassword' });
  await isAnswered();
  expect(bloc.state).toMatchObject(shown);
  // The same text again is enough: each event clears the error of its own field, whatever it
  // carries, and `successOrFail` goes with any of them.
  type('ada@s.org', 'topsecret');
  expect(Object.values(bloc.state)).not.toContain('No.');
  expect(bloc.state.successOrFail).toBeUndefined();
});
