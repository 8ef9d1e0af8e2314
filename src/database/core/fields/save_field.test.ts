/*
 * Checks `saveField` against an in-memory core. Each test creates a field, saves one or more
 * changes to it, and mostly compares what the core then has stored. The last one instead lets the
 * core refuse updates, to tell whether a request was sent at all.
 */
import { create } from '@bufbuild/protobuf';
import { beforeEach, expect, test } from 'vitest';
import { send } from '~/bridge/dispatch.ts';
import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { DateFormatPB, NumberFormatPB, SelectOptionPBSchema, TimeFormatPB } from '~proto/type_option_pb.ts';
import { answerOf, DatabaseInMemory } from '../../testing/database_in_memory.ts';
import type { FieldChange } from './field_option_values.ts';
import { saveField } from './save_field.ts';

/**
 * Made anew for each test, so that neither fields nor refusals carry over to the next.
 */
let database: DatabaseInMemory;
beforeEach(async () => {
  database = await DatabaseInMemory.start();
});

async function make(fieldType: FieldType, typeOptionData?: Uint8Array) {
  const { viewId } = database.grid;
  const { id: fieldId } = answerOf(await send('CreateField', { viewId, fieldType, typeOptionData }));
  // Asks the core on each call, so it shows what is stored at that moment and not what was there
  // when the field was made.
  const stored = async () => {
    const { items } = answerOf(await send('GetFields', { viewId, fieldIds: { items: [{ fieldId }] } }));
    return items[0]!;
  };
  return { save: (change: FieldChange) => saveField({ viewId, fieldId }, change), stored };
}

test('a change of one setting keeps the others, also those that no screen offers', async () => {
  // `timezoneId` has no counterpart in `FieldChange`, so it survives only if saving starts from
  // the stored settings.
  const option = {
    dateFormat: DateFormatPB.ISO,
    timeFormat: TimeFormatPB.TwentyFourHour,
    timezoneId: 'Asia/Tokyo',
  };
  const { save, stored } = await make(FieldType.DateTime, writeTypeOption(FieldType.DateTime, option));
  answerOf(await save({ timeFormat: TimeFormatPB.TwelveHour }));
  expect(readTypeOption(await stored(), FieldType.DateTime)).toMatchObject({
    ...option,
    timeFormat: TimeFormatPB.TwelveHour,
  });
});

test('changes that are made at once all count', async () => {
  const { save, stored } = await make(FieldType.CreatedTime);
  // All four start before any is answered. If each wrote back settings that it had read before the
  // others were stored, the last to arrive would undo theirs.
  await Promise.all([
    save({ name: 'Born' }),
    save({ dateFormat: DateFormatPB.ISO }),
    save({ includeTime: false }),
    save({ timeFormat: TimeFormatPB.TwentyFourHour }),
  ]);
  const field = await stored();
  expect(field.name).toBe('Born');
  expect(readTypeOption(field, FieldType.CreatedTime)).toMatchObject({
    dateFormat: DateFormatPB.ISO,
    includeTime: false,
    timeFormat: TimeFormatPB.TwentyFourHour,
  });
});

test('an option is changed by its id, and all else that is set of the field stays', async () => {
  const withoutColor = writeTypeOption(FieldType.MultiSelect, { disableColor: true });
  const { save, stored } = await make(FieldType.MultiSelect, withoutColor);
  const option = (id: string, name: string, color = 0) => create(SelectOptionPBSchema, { id, name, color });
  await save({ selectOption: [option('a', 'Red'), option('b', 'Blue')] });
  // Names only one of the two options: the other must stay, and the changed one must keep its
  // place.
  await save({ selectOption: [option('a', 'Red', 3)] });
  expect(readTypeOption(await stored(), FieldType.MultiSelect)).toMatchObject({
    disableColor: true,
    options: [
      { name: 'Red', color: 3 },
      { name: 'Blue', color: 0 },
    ],
  });
});

test('what is no change sends nothing', async () => {
  const { save, stored } = await make(FieldType.Number);
  const { name } = await stored();
  // With these requests refused, a save can only succeed if it sends none of them.
  for (const event of ['UpdateField', 'UpdateFieldType', 'UpdateFieldTypeOption'] as const) {
    database.core.refuse(event, ErrorCode.Internal);
  }
  answerOf(await save({ name }));
  answerOf(await save({ type: FieldType.Number }));
  answerOf(await save({ numberFormat: NumberFormatPB.Num }));
  // A setting that the field's type doesn't have by now.
  answerOf(await save({ dateFormat: DateFormatPB.ISO }));
  // The counterpart to the saves above: a real change does reach the core and meets the refusal.
  expect(await save({ numberFormat: NumberFormatPB.EUR })).toMatchObject({ kind: 'failure' });
});
