/*
 * Opens addresses in the app's real route table, with a core in memory, and follows a person to
 * their pages, a question or an error. Before each test a new core starts and the app launches
 * with a mocked restart. A test then signs up if it needs a user, sets what the core refuses, and
 * only then calls `open`, since entering begins there. A refusal holds until `allow` or `answer`
 * lifts it, and shows on screen as "No", the request's name and a full stop.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { leaveUnsaved } from '~/bridge/unsaved/unsaved.ts';
import { holdText } from '~/bridge/unsaved/unsaved_text.ts';
import { answerOf } from '~/database/testing/database_in_memory.ts';
import { currentMessage, dismissMessage, showMessage } from '~/ui_kit/message_bar/messages.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { cloudEnvKey } from '~/user/cloud/cloud_env.ts';
import { deriveCloudServerConfig } from '~/user/cloud/server_addresses.ts';
import { CoreInMemory } from '~/user/testing/core_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import { launchApp } from '../launch/launch_app.ts';
import { routeTable } from '../route_table.tsx';
import { AppInfoTask } from '../tasks/app_info_task.ts';
import { RootUiTask } from '../tasks/root_ui_task.tsx';

/**
 * Only counts: no test really launches the app again, so "restarted" means that this was called.
 */
const restart = vi.fn(async () => {});
let core: CoreInMemory;
let hide = () => {};

beforeEach(async () => {
  restart.mockClear();
  core = await CoreInMemory.start();
  await launchApp(restart, [new AppInfoTask(), new RootUiTask(() => {})]);
});
afterEach(() => {
  hide();
  // Dismisses message after message until none is left. One test shows a message for 600,000 ms,
  // ten minutes, which the tests after it would otherwise still find.
  for (let message = currentMessage(); message; message = currentMessage()) dismissMessage(message);
});

function open(address: string): void {
  // Set before the app is shown, because entering reads `location` to decide which page to open.
  history.replaceState(null, '', address);
  hide = showInTest(routeTable);
}
const startButton = page.getByRole('button', { name: 'Start without an account' });
const tryAgain = page.getByRole('button', { name: 'Try again' });
/**
 * A page in the tree of the home. Seeing it means that the views have been loaded, not just that
 * the path is right.
 */
const home = page.getByRole('treeitem', { name: 'Getting started' });

test('only somebody who is known not to be signed in is asked to sign in', async () => {
  // An error that doesn't say whether somebody is signed in. It must lead to "Try again" and not
  // to the sign-in, which comes only after the core has answered.
  core.refuse('GetUserProfile', ErrorCode.RocksdbIOError);
  open('/');
  await expect.element(page.getByText('No GetUserProfile.')).toBeVisible();
  core.allow('GetUserProfile');
  await userEvent.click(tryAgain);
  await userEvent.click(startButton);
  await expect.element(home).toBeVisible();
  await expect.poll(() => location.pathname).toBe('/home');
  expect(core.requestsOf('SignUp')).toHaveLength(1);
});

test('whoever is in isn’t told any more to sign in', async () => {
  // Lasts far longer than the test, so if it is gone at the end, entering has removed it.
  showMessage('Please sign in again.', { duration: 600_000 });
  open('/SignInScreen');
  await userEvent.click(startButton);
  await expect.element(home).toBeVisible();
  expect(currentMessage()).toBeUndefined();
});

async function signUp(): Promise<void> {
  // Goes straight to the core without any screen, so the app finds somebody signed in as soon as
  // it is opened.
  await send('SignUp', { name: 'Me', email: 'me@guest.invalid', password: 'x', authType: AuthTypePB.Local });
}

// The first two are pages for people who aren't in yet, so they give way to the home. '/settings'
// is kept, as after a reload. '/gone' names no page and ends at the home too.
test.each([
  ['/', '/home'],
  ['/SignInScreen', '/home'],
  ['/settings', '/settings'],
  ['/gone?id=1', '/home'],
])('somebody who is signed in and opens %s gets to %s', async (address, expected) => {
  await signUp();
  open(address);
  await expect.poll(() => location.pathname).toBe(expected);
  await expect.element(expected === '/home' ? home : page.getByText('Log out')).toBeVisible();
});

test('a workspace that can’t be read is left or emptied, and a failure of that is said', async () => {
  await signUp();
  core.refuse('GetCurrentWorkspaceSetting', ErrorCode.WorkspaceDataNotSync);
  core.refuse('ResetWorkspace', ErrorCode.RocksdbIOError);
  open('/');
  await expect.element(page.getByText('Error code: 76')).toBeVisible();
  // Waits until the question has gone, so that a second call can't click in the dialog of the
  // first.
  const reset = async () => {
    await userEvent.click(page.getByRole('button', { name: 'Reset workspace' }));
    const question = page.getByRole('dialog');
    await userEvent.click(question.getByText('Reset workspace'));
    await expect.element(question).not.toBeInTheDocument();
  };
  // This reset is refused: the person is told, and nobody is signed out. The second one works, and
  // is followed by exactly one sign-out and one restart.
  await reset();
  await expect.element(page.getByRole('status')).toHaveTextContent('No ResetWorkspace.');
  expect(core.requestsOf('SignOut')).toHaveLength(0);

  core.answer('ResetWorkspace');
  await reset();
  await expect.poll(() => restart.mock.calls.length).toBe(1);
  expect(core.requestsOf('SignOut')).toHaveLength(1);
});

test('any other error is shown and can be tried again; it signs nobody out', async () => {
  await signUp();
  // Not `RecordNotFound`, so `enterWorkspace` shows the error instead of offering a new workspace.
  core.refuse('GetCurrentWorkspaceSetting', ErrorCode.RocksdbIOError);
  open('/');
  await expect.element(page.getByText('No GetCurrentWorkspaceSetting.')).toBeVisible();
  core.allow('GetCurrentWorkspaceSetting');
  // While the page comes in, a tap where the last one was counts as that one's second half.
  await expect.poll(() => document.querySelector('[data-phase="opening"]')).toBeNull();
  await userEvent.click(tryAgain);
  await expect.element(home).toBeVisible();
  expect(core.requestsOf('SignOut')).toHaveLength(0);
});

test('somebody without a workspace gets one', async () => {
  await signUp();
  // The one code for which `enterWorkspace` opens the choice of a workspace.
  core.refuse('GetCurrentWorkspaceSetting', ErrorCode.RecordNotFound);
  core.refuse('ReadCurrentWorkspace', ErrorCode.RecordNotFound);
  open('/');
  await expect.element(page.getByText('Choose your workspace')).toBeVisible();
  // Changed while the choice is on screen. `enterWorkspace` asks for the setting a second time
  // after the choice, and this makes that second request fail, so both the choice and the way on
  // from a failure after it are covered.
  core.refuse('GetCurrentWorkspaceSetting', ErrorCode.RocksdbIOError);
  core.allow('ReadCurrentWorkspace');
  await userEvent.click(page.getByText('Get started'));
  await expect.element(page.getByText('Try again')).toBeVisible();
  core.allow('GetCurrentWorkspaceSetting');
  await userEvent.click(page.getByText('Try again'));
  await expect.element(home).toBeVisible();
});

test('a log-out that the core refuses is said, and restarts nothing', async () => {
  await signUp();
  core.refuse('SignOut', ErrorCode.RocksdbIOError);
  open('/settings');
  // Waits for the question to close, so the second log-out answers a question of its own.
  const logOut = async () => {
    await userEvent.click(page.getByRole('button', { name: 'Log out' }));
    await userEvent.click(page.getByText('Yes'));
    await expect.element(page.getByText('Yes')).not.toBeInTheDocument();
  };
  // The refused one: its message appears and `restart` stays uncalled. Only the second log-out,
  // which the core allows, restarts the app.
  await logOut();
  await expect.element(page.getByRole('status')).toHaveTextContent('No SignOut.');
  expect(restart).not.toHaveBeenCalled();
  core.allow('SignOut');
  await logOut();
  await expect.poll(() => restart.mock.calls.length).toBe(1);
});

// Each row has an address, the request its page depends on, and what the page shows once that
// request is allowed.
test.each([
  ['/home', 'ReadWorkspaceViews', home],
  ['/favorite', 'ReadFavorites', page.getByText('No favorites yet')],
  ['/trash', 'ListTrashItems', page.getByText('The trash is empty')],
  ['/docs?id=x', 'GetView', page.getByText('This page no longer exists.')],
] as const)('%s says that %s failed, and can be loaded again', async (address, request, content) => {
  await signUp();
  core.refuse(request, ErrorCode.RocksdbIOError);
  open(address);
  await expect.element(page.getByText(`No ${request}.`)).toBeVisible();
  // A failed load mustn't look like an empty one: "The trash is empty" would be untrue while
  // nobody knows what is in it.
  await expect.element(content).not.toBeInTheDocument();
  core.allow(request);
  await userEvent.click(tryAgain);
  await expect.element(content).toBeVisible();
});

test('what somebody with an account has typed waits for them while a guest is in, and another account', async () => {
  await signUp();
  // Signed up with `AuthTypePB.Local`, this user is the guest of the test.
  const user = answerOf(await send('GetUserProfile'));
  const [first] = answerOf(await send('ReadWorkspaceViews', { value: user.workspaceId })).items;
  services.register(cloudEnvKey, () => ({
    authenticatorType: 'velquistCloud',
    velquistCloudConfig: deriveCloudServerConfig('https://cloud.org', 'velquistCloud'),
    supabaseConfig: { url: '', anon_key: '' },
  }));
  // Differs from the guest only in id and kind of account. The workspace and its pages are the
  // same, so nothing but the account can tell whose words are waiting.
  const ada = { ...user, id: 7n, authenticator: AuthTypePB.VelquistCloud };
  // From here on the core gives this user as the profile, and opening '/' enters as them. The wait
  // for a tree item matters: `openPages` takes up waiting words before it goes to the home, so by
  // then `names` can be checked.
  const enterAs = async (user: UserProfilePB) => {
    core.answer('GetUserProfile', user);
    open('/');
    await expect.element(page.getByRole('treeitem').first()).toBeVisible();
  };
  const names = () => core.requestsOf('UpdateView').map(({ name }) => name);

  await enterAs(ada);
  // A page name that Ada has typed and the core hasn't got yet.
  holdText({ kind: 'pageName', viewId: first!.id }, () => ({ from: [first!.name], text: 'Hers' }));
  leaveUnsaved();
  // The guest, and then a second cloud account with id 8 instead of 7. Neither may send Ada's
  // text, though both see the page it belongs to.
  for (const other of [user, { ...ada, id: 8n }]) {
    hide();
    await enterAs(other);
    expect(names()).toEqual([]);
  }
  hide();
  await enterAs(ada);
  // Exactly one request: the name has waited through both other visits and is sent once, when its
  // owner is back.
  expect(names()).toEqual(['Hers']);
});
