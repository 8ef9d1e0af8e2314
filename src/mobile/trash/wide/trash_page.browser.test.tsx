/*
 * Shows the table page in a wide viewport over a core in memory, and checks what stands in the
 * cells and which requests the buttons send. The answer to `ListTrashItems` is set before the page
 * is shown, because the page loads the trash as it appears. Date and time formats are registered
 * before each test, so that the expected texts don't depend on defaults.
 */
import { create } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { secondsOf } from '~/base/calendar_day.ts';
import { services } from '~/base/services.ts';
import type { CoreEvent } from '~/bridge/protocol/events.ts';
import { AppearanceSettings, appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import type { CoreInMemory } from '~/user/testing/core_in_memory.ts';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import type { TrashPB } from '~proto/folder_pb.ts';
import {
  AppearanceSettingsPBSchema,
  DateTimeSettingsPBSchema,
  UserDateFormatPB,
  UserTimeFormatPB,
} from '~proto/settings_pb.ts';
import { TrashPage } from './trash_page.tsx';

/**
 * Months count from zero, as in `Date`: the parts 2026, 11, 29, 16, 12 mean 29 December and are
 * expected as "2026-12-29 16:12".
 */
const moment = (...parts: [number, number, number, number, number]) => secondsOf(new Date(...parts));
/**
 * The second name is too long for its column, to show that it doesn't widen it. The third page has
 * no name and was changed 2^62 seconds after 1970, which no `Date` can hold, so "Untitled" and an
 * empty cell are expected.
 */
const items = [
  {
    id: 'plan',
    name: 'Old floor plan',
    modifiedTime: moment(2026, 11, 29, 16, 12),
    createTime: moment(2026, 8, 2, 10, 31),
  },
  {
    id: 'recipes',
    name: 'Sunday recipes for a full table and all that is left of it',
    modifiedTime: moment(2026, 11, 27, 0, 5),
    createTime: moment(2026, 2, 14, 12, 20),
  },
  { id: 'new', name: '', modifiedTime: 1n << 62n, createTime: moment(2026, 11, 24, 9, 47) },
] as TrashPB[];

let core: CoreInMemory;
let hide = () => {};
beforeEach(async () => {
  await page.viewport(1280, 800);
  ({ core } = await WorkspaceInMemory.start());
  const dates = { dateFormat: UserDateFormatPB.ISO, timeFormat: UserTimeFormatPB.TwentyFourHour };
  const settings = [create(AppearanceSettingsPBSchema), create(DateTimeSettingsPBSchema, dates)] as const;
  services.register(appearanceSettingsKey, () => new AppearanceSettings(...settings, defaultTheme));
});
afterEach(async () => {
  hide();
  // The viewport outlives the test, so the narrow size is set again for whatever runs next.
  await page.viewport(375, 812);
});

test('each page stands with its name and both times, as the person has dates written', async () => {
  core.answer('ListTrashItems', { items });
  hide = showInTest(<TrashPage />);
  await expect.element(page.getByRole('rowheader', { name: 'Untitled' })).toBeVisible();
  // `elements()` takes what is there at this moment, so the rows are read only after the wait for
  // "Untitled" has shown that the list has come.
  const rows = page.getByRole('row').elements();
  // The fourth cell holds only the buttons, so the first three are compared.
  const texts = rows.map((row) => [...row.children].slice(0, 3).map((cell) => cell.textContent));
  expect(texts).toEqual([
    ['Name', 'Deleted', 'Created'],
    ['Old floor plan', '2026-12-29 16:12', '2026-9-2 10:31'],
    [items[1]!.name, '2026-12-27 00:05', '2026-3-14 12:20'],
    ['Untitled', '', '2026-12-24 09:47'],
  ]);
  const widths = rows.map((row) => [...row.children].slice(0, 3).map((cell) => cell.clientWidth));
  // The same three widths are expected in the head and in every row, the one with the long name
  // included.
  expect(widths).toEqual(rows.map(() => [256, 184, 184]));
});

test.each([
  ['Restore', 'RestoreTrashItem', { id: 'plan' }],
  ['Delete', 'PermanentlyDeleteTrashItem', { items: [{ id: 'plan' }] }],
  ['Restore all', 'RecoverAllTrashItems', undefined],
  ['Delete all', 'PermanentlyDeleteAllTrashItem', undefined],
] as const)('"%s" asks first, and sends nothing after "Cancel"', async (name, event, request) => {
  core.answer('ListTrashItems', { items });
  core.answer(event);
  hide = showInTest(<TrashPage />);
  const sent = () => core.requestsOf(event as CoreEvent);
  // Without `exact`, "Delete" would also find "Delete all". Of the buttons in the rows the first
  // belongs to the page "plan", which is why the requests above carry that id.
  const button = page.getByRole('button', { name, exact: true }).first();
  const dialog = page.getByRole('dialog');
  await button.click();
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await expect.element(dialog).not.toBeInTheDocument();
  // The same with keys: the focus is back on the button.
  await expect.element(button).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(dialog).toHaveFocus();
  // By now one dialog was cancelled and a second one is open, and neither may have sent anything.
  expect(sent()).toEqual([]);
  // The focus is on the dialog itself, so one Tab leads to the button that confirms, and Enter
  // presses it.
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.poll(sent).toHaveLength(1);
  // The two actions on all pages have no request to compare; for them the count is enough.
  if (request) expect(sent()[0]).toMatchObject(request);
});
