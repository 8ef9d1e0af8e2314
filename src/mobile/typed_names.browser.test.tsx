/*
 * Checks that a name somebody is typing isn't lost when the app ends or the screen goes away
 * before it is saved. `leaveUnsaved` stands for the end of the app and `takeUpUnsaved` for its
 * next start, after which the names are read back from the core. Both tests run once for the name
 * of a page and once for that of the person.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { takeUpText } from '~/bridge/unsaved/take_up_text.ts';
import { leaveUnsaved, takeUpUnsaved } from '~/bridge/unsaved/unsaved.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { buildCloudEnv, cloudEnvKey } from '~/user/cloud/cloud_env.ts';
import { userProfileKey } from '~/user/user_profile.ts';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { openRenameSheet } from './page_actions/rename_view.tsx';
import { PersonalInfoGroup } from './settings/personal_info_group.tsx';

let hide = () => {};
let viewId: string;
// The order matters: the page is made inside the workspace that was just started, it is loaded
// into the cache because `openPageName` looks for it there, and the profile is made known before
// the group that shows it appears.
beforeEach(async () => {
  const { id } = await WorkspaceInMemory.start();
  const made = await send('CreateView', { parentViewId: id, name: 'Guests' });
  if (made.kind === 'success') viewId = made.value.id;
  await services.get(viewCacheKey).load(viewId);
  const env = await buildCloudEnv();
  services.register(cloudEnvKey, () => env);
  const user = await send('GetUserProfile');
  if (user.kind === 'failure') return;
  services.get(userProfileKey).know(user.value);
  hide = showInTest(<PersonalInfoGroup user={user.value} />);
  await expect.element(page.getByText('Ada')).toBeVisible();
});
afterEach(() => hide());

const openPageName = () => void openRenameSheet(services.get(viewCacheKey).view(viewId)!);
const openUserName = () => page.getByRole('button', { name: 'Ada' }).click();
/**
 * Asks the core and not the screen, and reads both names, so that a test also notices when the
 * wrong one was changed. A failed answer puts false in its place.
 */
const names = async () => {
  const [view, user] = [await send('GetView', { value: viewId }), await send('GetUserProfile')];
  return [view, user].map((answer) => answer.kind === 'success' && answer.value.name);
};

/**
 * Each row has the word for the test's title, the way to open the field, and the names of page and
 * person expected once "Party" was typed there.
 */
const kinds = [
  ['page', openPageName, ['Party', 'Ada']],
  ['person', openUserName, ['Guests', 'Party']],
] as const;

test.for(kinds)(
  'a new name of a %s is kept if the app ends while it is typed, unless it was given up',
  async ([, open, renamed]) => {
    // The round that gives up comes first because it leaves "Guests" and "Ada" in place. After the
    // other round the person would be called "Party", and `openUserName` would find no button
    // "Ada".
    for (const [isGivenUp, expected] of [
      [true, ['Guests', 'Ada']],
      [false, renamed],
    ] as const) {
      await open();
      await expect.element(page.getByRole('textbox')).toHaveFocus();
      await userEvent.fill(page.getByRole('textbox'), 'Party');
      if (isGivenUp) {
        await userEvent.keyboard('{Escape}');
        // The app may end only once Escape has taken effect, so the test waits for the dialog to
        // be gone.
        await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
      }
      leaveUnsaved();
      await takeUpUnsaved((unsaved) => takeUpText(unsaved as never, () => {}));
      expect(await names()).toEqual(expected);
    }
  },
);

test.for(kinds)(
  'a new name of a %s is kept if the screen goes first, as when another tab takes the pages',
  async ([, open, renamed]) => {
    await open();
    await userEvent.fill(page.getByRole('textbox'), 'Party');
    // The screen is taken down with the field still open, so the typed name has to outlast the
    // component it was typed in. `afterEach` calls `hide` a second time after this.
    hide();
    leaveUnsaved();
    await takeUpUnsaved((unsaved) => takeUpText(unsaved as never, () => {}));
    expect(await names()).toEqual(renamed);
  },
);
