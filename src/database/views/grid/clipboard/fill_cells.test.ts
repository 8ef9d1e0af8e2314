import { expect, test } from 'vitest';
import { send, sendAndRead } from '~/bridge/dispatch.ts';
import { currentMessage, dismissMessages } from '~/ui_kit/message_bar/messages.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { textOfData } from '../../../cells/cell_contents.ts';
import { readCell } from '../../../core/cells/cell_mem_cache.ts';
import { answerOf } from '../../../testing/database_in_memory.ts';
import { Grid } from '../../../testing/grid_in_memory.ts';

test.each([
  [
    'a store that takes nothing, in the core’s own words',
    ErrorCode.ExcessStorageLimited,
    0,
    'No UpdateCell.',
  ],
  ['texts that don’t suit their columns, by their number', ErrorCode.InvalidParams, 2, undefined],
])('whoever pastes a sheet hears of %s', async (_, code, leftOut, message) => {
  dismissMessages();
  const grid = await Grid.start();
  const { memory } = grid;
  memory.core.refuse('UpdateCell', code);
  expect(await grid.paste(grid.at(0, 0), () => [['tea'], ['milk']])).toMatchObject({ leftOut });
  expect(currentMessage()?.text).toBe(message);
});

test('a pasted column is read in one way, which its clearest texts tell', async () => {
  const grid = await Grid.start();
  const lines = ['1.250\t\t\t13/4/2031', '1.250,50\t\t\t3/4/2031', '2.000\t\t\t5/12/2031'];
  await grid.paste(grid.at(0, 1), () => lines.map((line) => line.split('\t')));
  const shown = (await grid.shown()).map(([, number, , , date]) => [number, date]);
  expect(shown).toEqual([
    ['1250', '2031, Apr 13'],
    ['1250.50', '2031, Apr 3'],
    ['2000', '2031, Dec 5'],
  ]);
});

test('a checklist keeps its ticks on the way from cell to cell, and takes over the lists of other programs', async () => {
  const grid = await Grid.start();
  const { viewId } = grid.memory.grid;
  const steps = answerOf(await send('CreateField', { viewId, fieldType: FieldType.Checklist })).id;
  const tags = grid.columns[3]!;
  await settled();
  const { rowId } = grid.at(0, 0);
  const pasted = async (text: string, fieldId = steps) => {
    await grid.paste({ rowId, fieldId }, () => [[text]]);
    await settled();
    const data = answerOf(await sendAndRead(readCell, 'GetCell', { viewId, rowId, fieldId }));
    const field = grid.memory.grid.state.fields.find((one) => one.field.id === fieldId)!;
    return textOfData(data, field);
  };
  const copied = '☑ buy, sell\n☐ count';
  expect(await pasted(copied)).toBe(copied);
  // What is there already stays as it is.
  expect(await pasted('- [ ] a\n- [x] b')).toBe(`${copied}\n☐ a\n☑ b`);
  await grid.history.undo();
  expect(await pasted('- a\n- 5 eggs')).toBe(`${copied}\n☐ a\n☐ 5 eggs`);
  await grid.history.undo();
  expect(await pasted('1. a')).toBe(`${copied}\n☐ 1. a`);
  expect(await pasted('☑ red\n☐ blue', tags)).toBe('red, blue');
});
