/*
 * Runs the user profile and the workspaces against a core in memory, from the request down to the
 * state that screens read. Before each test the services are reset, a new core is started and a
 * guest is signed up, in that order. Tests then script refusals or answers, act, and wait with
 * settled before they look at the result.
 */
import { beforeEach, expect, test } from 'vitest';
import { isSuccess } from '~/base/result.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { currentMessage } from '~/ui_kit/message_bar/messages.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import { authServiceKey } from './auth/auth_service.ts';
import { CoreAuthService } from './auth/core_auth_service.ts';
import { CoreInMemory } from './testing/core_in_memory.ts';
import { userProfileKey } from './user_profile.ts';
import { UserWorkspaceBloc } from './user_workspace_bloc.ts';

let core: CoreInMemory;
let user: UserProfilePB;
beforeEach(async () => {
  // Comes first, so that no service from the test before stays tied to its old core.
  await services.reset();
  core = await CoreInMemory.start();
  services.register(authServiceKey, () => new CoreAuthService(AuthTypePB.Local));
  const guest = await services.get(authServiceKey).signUpAsGuest();
  if (isSuccess(guest)) user = guest.value;
});

/** Everything that was asked before has been answered, and its notifications are in. */
const settled = () => send('GetAnonUser');

test('a new name is sent alone, and shows once it is stored', async () => {
  const profile = services.get(userProfileKey);
  await profile.load();
  const updated = profile.update({ name: 'Ada' });
  // Looked at before the update is awaited: the old name must stand while the request is on its
  // way.
  expect(profile.state?.name).toBe('Guest');
  await updated;
  await settled();
  expect(profile.state?.name).toBe('Ada');
  // Protobuf puts $typeName on each message, so it is taken off before comparing. Any other field
  // set in the request would make toEqual fail, which proves that the name went alone.
  const [{ $typeName, ...sent }] = core.requestsOf('UpdateUserProfile') as unknown as [UserProfilePB];
  expect(sent).toEqual({ id: user.id, name: 'Ada' });
});

test('a change that fails is told, and the old name stays', async () => {
  const profile = services.get(userProfileKey);
  await profile.load();
  core.refuse('UpdateUserProfile', ErrorCode.RocksdbIOError);
  await profile.update({ name: 'Ada' });
  await settled();
  // This text is the one that refuse builds from the event's name, so the core's own message has
  // reached the person.
  expect(currentMessage()?.text).toBe('No UpdateUserProfile.');
  expect(profile.state?.name).toBe('Guest');
});

test('workspaces: none is no failure, a new one is listed, a damaged one is an error', async () => {
  const bloc = new UserWorkspaceBloc();
  core.refuse('ReadCurrentWorkspace', ErrorCode.RecordNotFound);
  bloc.add({ type: 'initial' });
  // Read without waiting, so isLoading must already be true when add returns.
  expect(bloc.state.isLoading).toBe(true);
  await settled();
  expect(bloc.state).toMatchObject({
    isLoading: false,
    workspaces: [],
    successOrFailure: { kind: 'success' },
  });

  // Replaces the refusal scripted above for the same event. Only the code differs, and it decides
  // between an empty list and a failure.
  core.refuse('ReadCurrentWorkspace', ErrorCode.WorkspaceDataNotSync);
  bloc.add({ type: 'initial' });
  await settled();
  expect(bloc.state.successOrFailure).toMatchObject({ failure: { code: ErrorCode.WorkspaceDataNotSync } });

  // Reading the workspace is still refused at this point, so the new entry has to come from this
  // answer. The success must also take the place of the failure left in the state.
  core.answer('CreateWorkspace', { id: 'w', name: 'Work' });
  bloc.add({ type: 'createWorkspace', name: 'Work' });
  await settled();
  expect(bloc.state).toMatchObject({ workspaces: [{ name: 'Work' }], successOrFailure: { kind: 'success' } });
});
