/*
 * Runs the calendar settings in a browser against a database in memory. It taps through both
 * settings, compares what the core has stored with the setting from before, and at last lets the
 * core refuse a change.
 */
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { send } from '~/bridge/dispatch.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { answerOf, DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { CalendarLayoutSettingsScreen } from './calendar_layout_settings_screen.tsx';

/**
 * Replaced once the screen is shown, so the clean-up also works for a test that fails earlier.
 */
let hide = () => {};
afterEach(() => hide());

const choice = (name: string) => page.getByRole('radio', { name });

test('a calendar’s week and date are stored as chosen, all else as it was', async () => {
  const database = await DatabaseInMemory.start();
  const { viewId, state } = await database.addView(ViewLayoutPB.Calendar);
  const before = state.layoutSetting!.calendar!;
  const name = 'Deadline';
  const field = answerOf(
    await send('CreateField', { viewId, fieldType: FieldType.DateTime, fieldName: name }),
  );
  const stored = async () => answerOf(await send('GetLayoutSetting', { viewId, layout: 2 })).calendar;
  hide = showInTest(<CalendarLayoutSettingsScreen viewId={viewId} />);

  await choice('Monday').click();
  await expect.element(choice('Monday')).toBeChecked();
  await expect.element(choice('Sunday')).not.toBeChecked();
  await page.getByRole('button', { name: 'Arrange by' }).click();
  await choice(name).click();
  // A tap in the field picker only marks the field. Until Done the stored setting has the new week
  // and still the old date field.
  expect(await stored()).toEqual({ ...before, firstDayOfWeek: 1 });
  await page.getByRole('button', { name: 'Done' }).click();
  await expect.poll(stored).toEqual({ ...before, firstDayOfWeek: 1, fieldId: field.id });

  // From here on storing fails, so Sunday must give way to Monday again.
  database.core.refuse('SetLayoutSetting', ErrorCode.Internal);
  await choice('Sunday').click();
  await expect.element(choice('Monday')).toBeChecked();
});
