/*
 * Signs a user up and restarts the core: the profile read afterwards must equal the one that the
 * sign-up returned, so the session has to come from what was stored.
 */
import { describe, expect, it } from 'vitest';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { TestCore } from '../testing/test_core.ts';

describe('the core', () => {
  it('signs up, keeps the session over a restart', async () => {
    let core = await TestCore.start();
    const user = await core.send('SignUp', { email: 'a@b.c', name: 'Ann', password: 'x' });
    expect(core.takeNotificationNames()).toEqual(['UserAuthStateChanged @auth_state_change_notification']);
    core = await core.reopen();
    expect(await core.send('GetUserProfile')).toEqual(user);
    expect(await core.codeOf(core.sendBytes('Nonsense'))).toBe(ErrorCode.NotSupportYet);
  });
});
