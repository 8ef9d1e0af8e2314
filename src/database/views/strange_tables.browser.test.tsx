/*
 * Feeds the grid, the board, the calendar and the row's property cells with random data that often
 * doesn't fit its field, and checks that each still draws and that no text is run as a script. One
 * database in memory serves all tables. Each test replaces three of its answers, opens the
 * controllers and shows the views in turn; the answers are given free again afterwards, since the
 * next test begins by reading the real ones.
 */
import { create, type DescMessage, type MessageInitShape, toBinary } from '@bufbuild/protobuf';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { seeded } from '~/base/testing/chance.ts';
import { send } from '~/bridge/dispatch.ts';
import { strangeTexts } from '~/document/session/testing/random_page.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { narrowIsPhone } from '~/ui_kit/wide/testing/narrow_is_phone.ts';
import {
  ChecklistCellDataPBSchema,
  DateCellDataPBSchema,
  SelectOptionCellDataPBSchema,
  TimestampCellDataPBSchema,
  URLCellDataPBSchema,
} from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB, ViewPBSchema } from '~proto/folder_pb.ts';
import { MobileRowDetailProperty } from '../cells/mobile_row_detail_property.tsx';
import type { DatabaseController } from '../core/database_controller.ts';
import { answerOf, DatabaseInMemory } from '../testing/database_in_memory.ts';
import { BoardPage } from './board/board_page.tsx';
import { CalendarPage } from './calendar/calendar_page.tsx';
import { GridPage } from './grid/grid_page.tsx';

narrowIsPhone();

let table: DatabaseInMemory;
let board: DatabaseController;
let calendar: DatabaseController;
// The fields are created before the board and the calendar are added, and all three views then
// serve every test.
beforeAll(async () => {
  table = await DatabaseInMemory.start();
  const { viewId } = table.grid;
  const types = [
    FieldType.URL,
    FieldType.Checklist,
    FieldType.MultiSelect,
    FieldType.CreatedTime,
    FieldType.Checkbox,
  ];
  for (const fieldType of types) answerOf(await send('CreateField', { viewId, fieldType }));
  board = await table.addView(ViewLayoutPB.Board);
  calendar = await table.addView(ViewLayoutPB.Calendar);
});

/**
 * Does nothing at first, so that the cleanup can call it even when a test fails before anything is
 * shown.
 */
let hide = () => {};
afterEach(() => {
  hide();
  for (const event of ['GetCell', 'GetFields', 'GetAllCalendarEvents'] as const) table.core.allow(event);
});

const words = new TextEncoder();

/** What another core, or another version, may have in its cells, fields and events. Each `nth` table has others. */
function strangeTable(nth: number) {
  // The same number gives the same sequence, so a failing table can be run again by itself. That
  // holds as long as the calls to `random` keep their order: one more call changes all that
  // follow.
  const random = seeded(nth);
  const pick = <Item,>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)]!;
  const text = () => pick(strangeTexts);
  const number = () => pick([0, -1, 0.5, 1e9, Number.NaN, Number.POSITIVE_INFINITY, -1e300]);
  // Shifting by 62 gives very large moments in both directions that still fit into 64 signed bits.
  const moment = () => pick([0n, -1n, 1n << 62n, -(1n << 62n), 253_402_300_800n, 1_800_000_000n]);
  const option = () => ({ id: text(), name: text(), color: pick([0, 8, 99, -1]) });
  // From none to three options: 0.9 * 4 is 3.6, which is cut to 3.
  const options = () => Array.from({ length: Math.floor(random() * 4) }, option);
  const message = <Schema extends DescMessage>(schema: Schema, value: MessageInitShape<Schema>) =>
    toBinary(schema, create(schema, value));
  // From 0 to 39 bytes. The array cuts off fractions, so 0.999 * 256 = 255.7 is stored as 255.
  const bytes = () => Uint8Array.from({ length: Math.floor(random() * 40) }, () => random() * 256);
  // The list holds functions, and only the picked one is called. Built as values, all seven kinds
  // would be made each time and would use up random numbers.
  const data = () =>
    pick([
      bytes,
      () => words.encode(text()),
      () => message(URLCellDataPBSchema, { url: text(), content: text() }),
      () => message(SelectOptionCellDataPBSchema, { options: options(), selectOptions: options() }),
      () =>
        message(ChecklistCellDataPBSchema, {
          options: options(),
          selectedOptions: options(),
          percentage: number(),
        }),
      () =>
        message(DateCellDataPBSchema, {
          date: text(),
          time: text(),
          timestamp: moment(),
          endTimestamp: moment(),
          isRange: random() < 0.5,
          includeTime: random() < 0.5,
        }),
      () => message(TimestampCellDataPBSchema, { dateTime: text(), timestamp: moment() }),
    ])();
  return { pick, text, moment, data, bytes };
}

/**
 * The numbers 1 to 25 are both the seeds and the names of the tests.
 */
const tables = Array.from({ length: 25 }, (_, index) => index + 1);

test.each(tables)('table %i opens in every view, and runs nothing', async (nth) => {
  const { core, grid } = table;
  const { pick, text, moment, data, bytes } = strangeTable(nth);
  const { viewId } = grid;
  // The real fields and events are read before they are replaced below, so that ids and all else
  // that isn't overwritten stay valid.
  const { items } = answerOf(await send('GetFields', { viewId }));
  const { items: events } = answerOf(await send('GetAllCalendarEvents', { viewId: calendar.viewId }));
  // The type and the data are picked once and apart from each other, so a cell may claim one type
  // and hold the bytes of another.
  core.answer('GetCell', { fieldType: pick([0, 1, 2, 3, 4, 5, 6, 7, 8, 9]), data: data() });
  core.answer('GetFields', {
    items: items.map((field) => ({ ...field, name: text(), typeOptionData: pick([data(), bytes()]) })),
  });
  // Every event counts as scheduled, so that the calendar has to deal with its strange moment.
  core.answer('GetAllCalendarEvents', {
    items: events.map((event) => ({ ...event, title: text(), timestamp: moment(), isScheduled: true })),
  });
  // Opened only after the answers are in place, so that the controllers load the strange fields.
  for (const database of [grid, board, calendar]) answerOf(await database.open());

  const view = ({ viewId }: DatabaseController) => create(ViewPBSchema, { id: viewId, name: text() });
  // The property cells need a row, so the table in memory must have at least one.
  const [row] = grid.state.rows;
  // Each view comes with a text by which it is recognised once drawn. For the bare cells a
  // paragraph after them serves: it is missing if one of them throws while drawing.
  for (const [Shown, sign] of [
    [() => <GridPage view={view(grid)} />, 'New row'],
    [() => <BoardPage view={view(board)} />, 'New card'],
    // A day of the month: the words around it come also without.
    [() => <CalendarPage view={view(calendar)} />, '15'],
    [
      () => (
        <>
          {grid.state.fields.map((field) => (
            <MobileRowDetailProperty key={field.field.id} database={grid} row={row!} field={field} />
          ))}
          <p>All properties</p>
        </>
      ),
      'All properties',
    ],
  ] as const) {
    // Kept outside the test, so that the view is also removed when an expectation fails. When all
    // goes well it is called here and once more by the cleanup.
    hide = showInTest(<Shown />);
    await expect.element(page.getByText(sign).first()).toBeInTheDocument();
    // Leaves time for what happens after the first drawing. The sign is then looked for again,
    // because a view that breaks late would have lost it.
    await new Promise((resolve) => setTimeout(resolve, 30));
    expect(page.getByText(sign).elements().length).toBeGreaterThan(0);
    // This global is the mark of a script that ran. It isn't cleared between views, so one that
    // ran late still shows at the next check.
    expect('hasRunScript' in globalThis).toBe(false);
    hide();
  }
});
