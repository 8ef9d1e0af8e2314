import { beforeEach, expect, test } from 'vitest';
import { isSuccess } from '~/base/result.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import { CoreAuthService } from './auth/core_auth_service.ts';
import { SettingsUserBloc } from './settings_user_bloc.ts';
import { CoreInMemory } from './testing/core_in_memory.ts';
import { UserWorkspaceBloc } from './user_workspace_bloc.ts';

let core: CoreInMemory;
let user: UserProfilePB;
beforeEach(async () => {
  await services.reset();
  core = await CoreInMemory.start();
  const guest = await new CoreAuthService(AuthTypePB.Local).signUpAsGuest();
  if (isSuccess(guest)) user = guest.value;
});

/** Everything that was asked before has been answered, and its notifications are in. */
const settled = () => send('GetAnonUser');

test('a new name is sent alone, and shows once it is stored', async () => {
  const bloc = new SettingsUserBloc(user);
  bloc.add({ type: 'initial' });
  await settled();
  bloc.add({ type: 'updateUserName', name: 'Ada' });
  expect(bloc.state.userProfile.name).toBe('Me');
  await settled();
  expect(bloc.state.userProfile.name).toBe('Ada');
  const [{ $typeName, ...sent }] = core.requestsOf('UpdateUserProfile') as unknown as [UserProfilePB];
  expect(sent).toEqual({ id: user.id, name: 'Ada' });

  await bloc.close();
  await send('UpdateUserProfile', { id: user.id, name: 'Grace' });
  expect(bloc.state.userProfile.name).toBe('Ada');
});

test('a change that fails says so each time, and the old name stays', async () => {
  const bloc = new SettingsUserBloc(user);
  const failures: string[] = [];
  bloc.subscribe(({ successOrFailure }) => {
    if (successOrFailure.kind === 'failure') failures.push(successOrFailure.failure);
  });
  core.refuse('UpdateUserProfile', ErrorCode.RocksdbIOError);
  for (const name of ['Ada', 'Grace']) {
    bloc.add({ type: 'updateUserName', name });
    await settled();
  }
  expect(failures).toEqual(['No UpdateUserProfile.', 'No UpdateUserProfile.']);
  expect(bloc.state.userProfile.name).toBe('Me');
});

test('workspaces: none is no failure, a new one is listed, a damaged one is an error', async () => {
  const bloc = new UserWorkspaceBloc();
  core.refuse('ReadCurrentWorkspace', ErrorCode.RecordNotFound);
  bloc.add({ type: 'initial' });
  expect(bloc.state.isLoading).toBe(true);
  await settled();
  expect(bloc.state).toMatchObject({
    isLoading: false,
    workspaces: [],
    successOrFailure: { kind: 'success' },
  });

  core.refuse('ReadCurrentWorkspace', ErrorCode.WorkspaceDataNotSync);
  bloc.add({ type: 'initial' });
  await settled();
  expect(bloc.state.successOrFailure).toMatchObject({ failure: { code: ErrorCode.WorkspaceDataNotSync } });

  core.answer('CreateWorkspace', { id: 'w', name: 'Work' });
  bloc.add({ type: 'createWorkspace', name: 'Work' });
  await settled();
  expect(bloc.state).toMatchObject({ workspaces: [{ name: 'Work' }], successOrFailure: { kind: 'success' } });
});
