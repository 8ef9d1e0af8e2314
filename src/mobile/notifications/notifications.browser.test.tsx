/*
 * Runs the notifications page in a browser against a workspace in memory. Before each test the
 * setup finds a block with known text in the first page, and the tests add reminders that point to
 * it or to nothing in particular. They then look for buttons by their accessible names, which hold
 * the title, the time, the place and the text of a reminder.
 */
import { create } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { secondsOf } from '~/base/calendar_day.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { answerOf } from '~/database/testing/database_in_memory.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { AppearanceSettings, appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ReminderPBSchema } from '~proto/reminder_pb.ts';
import { AppearanceSettingsPBSchema, DateTimeSettingsPBSchema } from '~proto/settings_pb.ts';
import { MobileNotificationsPage } from './mobile_notifications_page.tsx';

let workspace: WorkspaceInMemory;
let documentId: string;
let blockId: string;
/**
 * Does nothing until a test has shown something, so that the cleanup can run even if a test fails
 * before that.
 */
let hide = () => {};
afterEach(() => hide());

beforeEach(async () => {
  workspace = await WorkspaceInMemory.start();
  const settings = [create(AppearanceSettingsPBSchema), create(DateTimeSettingsPBSchema)] as const;
  // Each item reads these settings to format its time, so they have to be registered before the
  // page is shown.
  services.register(appearanceSettingsKey, () => new AppearanceSettings(...settings, defaultTheme));
  const views = await send('ReadCurrentWorkspace');
  documentId = views.kind === 'success' ? views.value.views[0]!.id : '';
  const document = await send('GetDocumentData', { documentId });
  if (document.kind === 'failure') throw new Error(document.failure.msg);
  const { blocks, meta } = document.value;
  // A block holds only an id for its text. The text itself is in the document's `textMap`, under
  // that id.
  const block = Object.values(blocks).find(({ externalId = '' }) =>
    meta?.textMap[externalId]?.includes('Tick this'),
  );
  blockId = block!.id;
});

/**
 * `days` counts from now: -1 is due since yesterday. 86,400,000 is a day in milliseconds, which
 * `secondsOf` turns into the unit of `scheduledAt`.
 */
const add = (id: string, days: number, meta: Record<string, string> = {}) =>
  services.get(remindersKey).add(
    create(ReminderPBSchema, {
      id,
      objectId: documentId,
      // Whoever made it spoke another language.
      title: 'Erinnerung',
      message: 'Schau es dir an',
      scheduledAt: secondsOf(new Date(Date.now() + days * 86_400_000)),
      meta,
    }),
    async () => ({ kind: 'success', value: undefined }),
  );
const button = (name: string | RegExp) => page.getByRole('button', { name });

test('the inbox shows what each reminder is about, and leads there', async () => {
  await add('Plants', -1, { block_id: blockId });
  // Without a block there is nothing to preview, so this one falls back to the general message.
  await add('Rent', -2);
  const inbox = { page: () => <MobileNotificationsPage /> };
  const opened = vi.fn(() => <p>The page</p>);
  hide = showInTest({ routes: { '/': inbox, '/docs': { page: opened } }, missing: inbox.page });
  // The English words prove that the page writes its own title and message instead of the stored
  // German ones.
  const rent = button(/^Reminder, .* \d\d:\d\d.*Have a look/);
  await expect.element(rent).toBeVisible();

  // First the core refuses: the failure has to be shown, and the reminder has to stay so that the
  // second try can delete it.
  workspace.core.refuse('RemoveReminder', ErrorCode.Internal);
  // The latest comes first, so Rent, two days old, is below Plants, and the last delete button is
  // its own.
  await userEvent.click(button('Delete').last());
  await expect.element(page.getByText('No RemoveReminder.')).toBeVisible();
  workspace.core.allow('RemoveReminder');
  await userEvent.click(button('Delete').last());
  await expect.element(rent).not.toBeInTheDocument();

  // Plants points to a block, so its name ends with the block's text instead of the message.
  await userEvent.click(button(/^Reminder, .*Getting started, Tick this off/));
  await expect.element(page.getByText('The page')).toBeVisible();
  // The address follows a moment later, and with it the way back.
  await expect.poll(() => location.pathname).toBe('/docs');
  // The address has to carry both the page and the block within it.
  const parameters = new URLSearchParams(location.search);
  expect([parameters.get('id'), parameters.get('arguments')]).toEqual([
    documentId,
    JSON.stringify({ block_id: blockId }),
  ]);
  history.back();
  // Rent is deleted, and opening Plants marked it as read because its time had passed. So the
  // filter leaves nothing.
  await userEvent.click(button(/^Unread/));
  await expect.element(page.getByText('All caught up')).toBeVisible();
});

test('a reminder in the notes of a row says which row', async () => {
  const { views } = answerOf(await send('ReadCurrentWorkspace'));
  // The first child of the first page is a database, whose first row the reminder names.
  const viewId = views[0]!.childViews[0]!.id;
  const { rows } = answerOf(await send('GetDatabase', { value: viewId }));
  // With a row in `meta`, the name of that row takes the place of the page's name, here "Tickets".
  await add('Wash', -1, { block_id: blockId, view_id: viewId, row_id: rows[0]!.id });
  hide = showInTest(<MobileNotificationsPage />);
  await expect.element(button(/^Reminder, .* - Tickets, Tick this off/)).toBeVisible();
});
