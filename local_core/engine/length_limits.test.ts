/*
 * Checks that requests with a free text take 1,000 characters and refuse a million, and that names
 * which the core makes itself are cut to fit. All tests share one guest's core, set up before they
 * are declared, so what one request changes is there for the next.
 */
import { expect, it } from 'vitest';
import type { CoreEvent, RequestOf } from '~/bridge/protocol/events.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { TestCore } from '../testing/test_core.ts';

const core = await TestCore.withGuest();
const { id } = await core.send('GetUserProfile');
const { id: parentViewId, views } = await core.send('ReadCurrentWorkspace');
const viewId = views[0]!.id;
// The reminder that the "UpdateReminder" request changes has to exist beforehand.
await core.send('CreateReminder', { id: 'known' });

const requests: { [Event in CoreEvent]?: (text: string) => RequestOf<Event> } = {
  UpdateUserProfile: (name) => ({ id, name }),
  CreateView: (name) => ({ parentViewId, name }),
  UpdateView: (name) => ({ viewId, name }),
  UpdateViewIcon: (value) => ({ viewId, icon: { value } }),
  CreateWorkspace: (name) => ({ name }),
  CreateReminder: (title) => ({ id: 'new', title }),
  UpdateReminder: (message) => ({ id: 'known', message }),
  SetAppearanceSetting: (font) => ({ font }),
  // The last, since another user is then signed in.
  SignUp: (name) => ({ name, email: 'a@b.c', password: 'x' }),
};

it.each(Object.entries(requests))(
  '%s takes a thousand characters, and refuses a million',
  async (event, of) => {
    // One letter with many accents is as much work for screens as many letters.
    const sent = (length: number) =>
      (core.send as (event: string, request: unknown) => Promise<unknown>)(
        event,
        of(`a${'\u0301'.repeat(length - 1)}`),
      );
    // The letter and 999 accents make exactly 1,000 UTF-16 units.
    await sent(1000);
    expect(await core.codeOf(sent(1_000_000))).toBe(ErrorCode.InvalidParams);
  },
);

it('shortens the name of a copy, and of a page whose row has a long title', async () => {
  // Asked for again, as the sign-up above has left another user with another workspace.
  const { id: workspaceId } = await core.send('ReadCurrentWorkspace');
  const name = 'n'.repeat(1000);
  const view = await core.send('CreateView', { parentViewId: workspaceId, name });
  await core.send('DuplicateView', view);
  const names = (await core.send('ReadCurrentWorkspace')).views.map((each) => each.name);
  // The ending takes 7 characters, so 993 of the name remain to make 1,000.
  expect(names).toContain(`${name.slice(0, 993)} (copy)`);
  // With 1,001 characters, this name is shortened by one rather than refused.
  const rowPage = await core.send('CreateOrphanView', { viewId: 'row', name: `${name}n` });
  expect(rowPage.name).toBe(name);
});
