/*
 * Plays through the end of a page and the next start: text is held as unsaved, left in the
 * storage, and taken up again into a table in memory. The tests share one storage, one table and
 * one list of places, and run in order, so a text that one of them stores is what the next one
 * finds. Most go the same way: `holdText`, `leaveUnsaved`, `takeUp`, then a look at what the core
 * has now.
 */
import { fromBinary } from '@bufbuild/protobuf';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { answerOf, DatabaseInMemory } from '~/database/testing/database_in_memory.ts';
import { keepRefused, keptWords, takeBackRefused } from '~/ui_kit/draft_text_field/draft.ts';
import { ChecklistCellDataPBSchema } from '~proto/cell_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { SelectOptionColorPB } from '~proto/type_option_pb.ts';
import { send } from '../dispatch.ts';
import { readTypeOption } from '../protocol/type_options.ts';
import { storageInMemory } from '../testing/storage_in_memory.ts';
import { type TextKind, type TextPlace, textKinds } from './stored_texts.ts';
import { takeUpText } from './take_up_text.ts';
import {
  holdThroughCrash,
  leaveUnsaved,
  putUnsavedAside,
  takeUnsavedBack,
  takeUpUnsaved,
  writeAs,
} from './unsaved.ts';
import { holdText, holdWhile, holdWhileMade, textToStore } from './unsaved_text.ts';

/**
 * Its methods sit on the prototype, so `Object.keys` gives just the entries that were left.
 */
const storage = storageInMemory();
let table: DatabaseInMemory;
let places: TextPlace[];

beforeAll(async () => {
  vi.stubGlobal('localStorage', storage);
  table = await DatabaseInMemory.start();
  const { viewId, state } = table.grid;
  const fieldId = state.fields[0]!.field.id;
  const { rowId } = state.rows[0]!;
  const status = state.fields[1]!.field;
  const [option] = readTypeOption(status, FieldType.SingleSelect)!.options;
  const { id } = answerOf(await send('CreateField', { viewId, fieldType: FieldType.Checklist }));
  const steps = { viewId, rowId, fieldId: id };
  // The page name has to stay first: later tests take `places[0]` for it.
  places = [
    { kind: 'pageName', viewId },
    { kind: 'userName' },
    { kind: 'fieldName', viewId, fieldId },
    { kind: 'cell', viewId, fieldId, rowId },
    { kind: 'taskName', ...steps, taskId: await addTask(steps) },
    { kind: 'optionName', viewId, fieldId: status.id, optionId: option!.id },
    { kind: 'optionName', viewId, fieldId: status.id, optionId: 'new', color: SelectOptionColorPB.Lime },
  ];
});
afterAll(() => void vi.unstubAllGlobals());
// Each test has to store or release whatever it holds, or it fails here.
afterEach(() => expect(Object.keys(storage)).toEqual([]));

async function addTask(cell: { viewId: string; rowId: string; fieldId: string }): Promise<string> {
  await send('UpdateChecklistCell', { ...cell, insertOptions: ['Measure'] });
  const { data } = answerOf(await send('GetCell', cell));
  // The first task is the new one only because the cell was empty before.
  return fromBinary(ChecklistCellDataPBSchema, data).options[0]!.id;
}

const kindOf = ({ kind }: TextPlace) => textKinds[kind] as TextKind<unknown>;
const read = async (place: TextPlace) => answerOf(await kindOf(place).read(place))?.text;
const takeUp = () => takeUpUnsaved((unsaved) => takeUpText(unsaved as never, keepRefused));

test('what was typed right before the end is stored at the next start', async () => {
  for (const place of places) {
    // For the option that isn't stored yet this is '', so its name becomes ', and more'.
    const before = (await read(place))!;
    holdText(place, () => ({ from: [before], text: `${before}, and more` }));
    leaveUnsaved();
    await takeUp();
    expect(await read(place)).toBe(`${before}, and more`);
  }
});

test('an option that is gone doesn’t come back with a late name, and one that stays keeps its colour', async () => {
  const { viewId, state } = table.grid;
  const { id: fieldId } = state.fields[1]!.field;
  const cell = { viewId, fieldId, rowId: state.rows[0]!.rowId };
  const options = async () => answerOf(await send('GetSelectOptionCellData', cell)).options;
  const [, gone, stays] = await options();
  for (const { id } of [gone!, stays!]) {
    const place = { kind: 'optionName', viewId, fieldId, optionId: id } as const;
    holdText(place, () => ({ from: [gone!.name, stays!.name], text: 'Late' }));
  }
  leaveUnsaved();
  // Deleted between the end and the next start: the text is already left, but its option can't be
  // read any more, so `takeUpText` drops it without saving.
  await send('DeleteSelectOption', { ...cell, items: [gone!] });
  await takeUp();
  const late = (await options()).filter(({ name }) => name === 'Late');
  expect(late).toEqual([{ ...stays!, name: 'Late' }]);
});

test('an option that was being made is there and chosen after the next start, once', async () => {
  const { viewId, state } = table.grid;
  const cell = { viewId, rowId: state.rows[1]!.rowId, fieldId: state.fields[1]!.field.id };
  // The second round leaves the same name while an option of that name is already there.
  for (let start = 1; start <= 2; start++) {
    holdText({ kind: 'newOption', ...cell }, () => ({ from: [''], text: 'Later' }));
    leaveUnsaved();
    await takeUp();
  }
  const { options, selectOptions } = answerOf(await send('GetSelectOptionCellData', cell));
  expect(options.filter(({ name }) => name === 'Later')).toEqual(selectOptions);
});

test('a task that was being written is in its list after the next start', async () => {
  const { kind, taskId, ...cell } = places.find((place) => place.kind === 'taskName')!;
  holdText({ kind: 'newTask', ...cell }, () => ({ from: [''], text: 'Compare ' }));
  leaveUnsaved();
  await takeUp();
  const { options } = fromBinary(ChecklistCellDataPBSchema, answerOf(await send('GetCell', cell)).data);
  // The list already has the task from `addTask`, and a new one goes to its end. The space after
  // the name is trimmed on the way.
  expect(options.at(-1)!.name).toBe('Compare');
});

test.for<[FieldType, string, string]>([
  [FieldType.Number, '45', '40-50'],
  [FieldType.DateTime, 'Jan 5, 2027', 'soon'],
])(
  'what a cell of type %i has refused stands there after each start, until somebody mends it',
  async ([fieldType, held, typed]) => {
    const { viewId, state } = table.grid;
    const { id: fieldId } = answerOf(await send('CreateField', { viewId, fieldType }));
    const cell = { viewId, fieldId, rowId: state.rows[0]!.rowId };
    answerOf(await send('UpdateCell', { ...cell, cellChangeset: held }));
    const place = { kind: 'cell', ...cell } as const;
    // For the date this is the text that `storedDate` makes for comparing, not 'Jan 5, 2027'.
    const from = [(await read(place))!];
    holdText(place, () => ({ from, text: typed }));
    // A refusal mustn't use the text up: the second round has to find one entry again, and the
    // cell as it was.
    for (let start = 1; start <= 2; start++) {
      leaveUnsaved();
      expect(Object.keys(storage)).toHaveLength(1);
      await takeUp();
      expect(keptWords(place)).toEqual({ left: typed, isRefused: true });
      expect([await read(place)]).toEqual(from);
    }
    takeBackRefused(place);
    await vi.waitFor(() => expect(keptWords(place)).toBeUndefined());
  },
);

test('only what isn’t stored is left, and a page that comes back has it again, but leaves aside what a crash must not take', async () => {
  const [place] = places as [TextPlace];
  const release = holdText(place, () => ({ from: [], text: 'a' }));
  putUnsavedAside();
  expect(Object.keys(storage)).toHaveLength(1);
  release();
  expect(Object.keys(storage)).toEqual([]);

  // Keeps the request open until `answer()` is called, so 'b' counts as unsaved until then.
  let answer = () => {};
  const sent = holdWhile(new Promise<void>((resolve) => (answer = resolve)), place, '', 'b');
  putUnsavedAside();
  expect(Object.keys(storage)).toHaveLength(1);
  const letGo = holdThroughCrash('sheet', { kind: 'sheet' });
  takeUnsavedBack();
  // The page's text has left the storage, while the sheet's entry stays until it is let go.
  expect(Object.keys(storage)).toEqual([expect.stringMatching(/ sheet$/)]);
  letGo();
  expect(Object.keys(storage)).toEqual([]);
  answer();
  await sent;
  // The request has ended, so this must leave nothing; `afterEach` looks.
  leaveUnsaved();
});

test('what the store refuses waits for a later start, unless there is no place for it any more', async () => {
  const [place] = places as [TextPlace];
  const text = `${await read(place)}!`;
  holdText(place, () => ({ from: [text.slice(0, -1)], text }));
  // This page doesn't exist, so reading its name fails for good and the text is dropped. The other
  // is refused for want of room, which may pass, and is the one entry that remains.
  holdText({ kind: 'pageName', viewId: 'gone' }, () => ({ from: ['a'], text: 'b' }));
  leaveUnsaved();
  table.core.refuse('UpdateView', ErrorCode.ExcessStorageLimited);
  await takeUp();
  expect(Object.keys(storage)).toHaveLength(1);
  table.core.allow('UpdateView');
  await takeUp();
  expect(await read(place)).toBe(text);
});

test('words wait for whoever has written them, while others are signed in and have the same page', async () => {
  const [place] = places as [TextPlace];
  const text = (await read(place))!;
  writeAs('Ada');
  holdText(place, () => ({ from: [text], text: 'Ada’s' }));
  leaveUnsaved();
  for (const other of ['Noor', undefined]) {
    writeAs(other);
    await takeUp();
    expect(await read(place)).toBe(text);
  }
  writeAs('Ada');
  await takeUp();
  expect(await read(place)).toBe('Ada’s');
  // The writer is shared by the whole module, so the tests after this one need it reset.
  writeAs(undefined);
});

// The columns are the typed text, the texts it started from, the stored one, whether they are
// words, and the result. 'Plan' is among the starting texts and gives way to 'Plan B'; 'Journey'
// isn't, so both are kept as 'Journey Plan B'. Numbers can't be joined like that, and '$3.00'
// stays.
test.each([
  ['nobody has changed it', 'Plan B', ['Plan'], 'Plan', true, 'Plan B'],
  ['a part had arrived', 'Plan B', ['Plan', 'Plan '], 'Plan', true, 'Plan B'],
  ['all had arrived, and somebody went on', 'Plan B', ['Plan'], 'Plan B, or C', true, 'Plan B, or C'],
  ['somebody else has changed it', 'Plan B', ['Plan'], 'Journey', true, 'Journey Plan B'],
  ['two numbers make none', '12', ['1'], '$3.00', false, '$3.00'],
])('%s', (_, typed, from, stored, isWords, expected) => {
  expect(textToStore(typed, from, stored, isWords)).toBe(expected);
});

test('of several tasks that are added quickly none is lost with the page', async () => {
  const { viewId, state } = table.grid;
  const { id: fieldId } = answerOf(await send('CreateField', { viewId, fieldType: FieldType.Checklist }));
  const cell = { viewId, fieldId, rowId: state.rows[0]!.rowId };
  // Never settles, so both tasks are still on their way when the page ends. Waiting for
  // `holdWhileMade` here would hang the test.
  const onItsWay = new Promise<void>(() => {});
  for (const name of ['Paint', 'Sand']) void holdWhileMade(onItsWay, { kind: 'newTask', ...cell }, name);
  leaveUnsaved();
  await takeUp();
  const { data } = answerOf(await send('GetCell', cell));
  expect(fromBinary(ChecklistCellDataPBSchema, data).options.map(({ name }) => name)).toEqual([
    'Paint',
    'Sand',
  ]);
});
