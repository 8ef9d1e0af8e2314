/*
 * Exercises sign-up, sessions and profile changes through a whole core: events go in as a screen
 * would send them, and answers, error codes and notifications are compared. Each test starts a
 * core of its own, so none depends on the users of another. Reopening a core in between shows what
 * was really stored.
 */
import { describe, expect, it } from 'vitest';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { AuthStatePB, AuthTypePB } from '~proto/user_pb.ts';
import { TestCore } from '../testing/test_core.ts';

const ann = { email: 'ann@nuvex.io', name: 'Ann', password: 'secret' };
const signedIn = {
  kind: 'UserAuthStateChanged',
  id: 'auth_state_change_notification',
  payload: { state: AuthStatePB.AuthStateSignIn },
};

describe('users', () => {
  it('signs up, out and in again as the same guest, over restarts', async () => {
    let core = await TestCore.start();
    expect(await core.codeOf(core.send('GetUserProfile'))).toBe(ErrorCode.UserUnauthorized);
    // These two are open to all, so they get as far as looking for a last guest and fail with
    // RecordNotFound. GetUserProfile needs somebody signed in and is refused with
    // UserUnauthorized.
    expect(await core.codeOf(core.send('GetAnonUser'))).toBe(ErrorCode.RecordNotFound);
    expect(await core.codeOf(core.send('OpenAnonUser'))).toBe(ErrorCode.RecordNotFound);

    const user = await core.send('SignUp', ann);
    expect(user).toMatchObject({ email: ann.email, name: 'Ann', authenticator: AuthTypePB.Local });
    expect(core.takeNotifications()).toMatchObject([signedIn]);

    core = await core.reopen();
    expect(await core.send('GetUserProfile')).toEqual(user);
    await core.send('SignOut');
    core = await core.reopen();
    // The session row is still there after signing out and restarting, with signed_in at 0. So an
    // event that needs a user is refused, while GetAnonUser still finds whom the row names.
    expect(await core.codeOf(core.send('GetAllReminders'))).toBe(ErrorCode.UserUnauthorized);
    expect(await core.send('GetAnonUser')).toEqual(user);
    expect(core.takeNotifications()).toEqual([]);

    await core.send('OpenAnonUser');
    expect(core.takeNotifications()).toMatchObject([signedIn]);
    expect(await core.send('GetUserProfile')).toEqual(user);
  });

  it.each([
    [{ ...ann, email: 'ann' }, ErrorCode.EmailFormatInvalid],
    [{ ...ann, password: '' }, ErrorCode.PasswordFormatInvalid],
    [{ ...ann, authType: AuthTypePB.Supabase }, ErrorCode.UnsupportedAuthType],
  ])('refuses to sign up %j', async (payload, code) => {
    const core = await TestCore.start();
    expect(await core.codeOf(core.send('SignUp', payload))).toBe(code);
    // The refusals come before createUser, so no session row was written and there is no guest to
    // find.
    expect(await core.codeOf(core.send('GetAnonUser'))).toBe(ErrorCode.RecordNotFound);
  });

  it('changes the members that are present, and tells the screens', async () => {
    const core = await TestCore.withGuest();
    const before = await core.send('GetUserProfile');
    const { id } = before;
    await core.send('UpdateUserProfile', { id, iconUrl: '🐸', openaiKey: 'sk-very-secret' });
    const after = { ...before, iconUrl: '🐸', openaiKey: 'sk-very-secret' };
    expect(core.takeNotifications()).toEqual([{ kind: 'DidUpdateUserProfile', id: `${id}`, payload: after }]);
    expect(await core.send('GetUserProfile')).toEqual(after);
    // This answer may go to somebody else.
    expect(await core.send('GetAnonUser')).toEqual({ ...after, openaiKey: '' });

    // An empty key is sealed as null and opens as an empty text again, so only the icon still
    // differs from the profile at the beginning.
    await core.send('UpdateUserProfile', { id, openaiKey: '' });
    expect(await core.send('GetUserProfile')).toEqual({ ...before, iconUrl: '🐸' });
    expect(await core.codeOf(core.send('UpdateUserProfile', { id, password: 'x' }))).toBe(
      ErrorCode.NotSupportYet,
    );
    expect(await core.codeOf(core.send('UpdateUserProfile', { id: 5n }))).toBe(ErrorCode.RecordNotFound);
  });

  it('never stores a service key or password readably', async () => {
    const core = await TestCore.start();
    const { id } = await core.send('SignUp', { ...ann, password: 'my-password' });
    await core.send('UpdateUserProfile', {
      id,
      openaiKey: 'sk-very-secret',
      stabilityAiKey: 'st-very-secret',
    });
    // This decoder gives one character for each byte, so the whole database can be searched as
    // text, whatever binary data it holds. Finding the address first proves that a readable text
    // would show up here.
    const stored = new TextDecoder('latin1').decode(core.core.store!.bytes());
    expect(stored).toContain(ann.email);
    expect(stored).not.toMatch(/my-password|very-secret/);
  });
});
