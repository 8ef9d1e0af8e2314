/*
 * Fills a table through the core, reloads the page and then times opening, reading and changing
 * it. The table outlives the reload in the browser's profile, and `openTable` finds it because it
 * starts the core on the same path as `fillTable`. It leaves its core on the window for
 * `useTable`, which therefore has to come after it. Functions given to `page.evaluate` travel as
 * source text, so they can use their argument and the page's globals, but no import or constant of
 * this module.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { RealBrowser, serveCorePage } from '../local_core/testing/real_browser.ts';
import { type Measurement, median } from './measurement.ts';

/** A table of 100,000 rows with 12 fields, in the worker and on the browser's private file system. */
export default async function measureDatabase(): Promise<Measurement[]> {
  const corePage = await serveCorePage();
  const profile = mkdtempSync(join(tmpdir(), 'database-bench-'));
  const browser = await RealBrowser.open(profile, corePage.address);
  const { page } = browser;
  try {
    const viewId = await page.evaluate(fillTable);
    // A new page and worker, without what filling has left in their memory.
    await page.reload();
    await page.waitForFunction(() => 'WorkerCore' in window);
    const before = await memoryOf(page);
    const opened = await page.evaluate(openTable, viewId);
    // What page and worker held before the opening is taken off. Without a first reading this is
    // undefined, without a second one NaN; both are falsy, and the measurement is then left out
    // below.
    const memory = before && (await memoryOf(page))! - before;
    const used = await page.evaluate(useTable, viewId);

    const times = (name: string, values: number[], limit?: number): Measurement => ({
      name,
      value: median(values),
      unit: 'ms',
      limit,
    });
    // The first of the six openings stands alone, since a median over all of them would hide it.
    return [
      times('100,000 rows with 12 fields: the first opening', opened.slice(0, 1), 500),
      times('opened again', opened.slice(1), 500),
      ...(memory ? [{ name: "the worker's memory by then", value: memory, unit: 'MB', limit: 150 }] : []),
      times('a cell', used.cells, 1),
      times('a cell written', used.writes),
      times('a new row', used.rows),
      times('a row moved from the top to the middle', used.moves),
      times('its board: all groups with their rows', used.groups),
      times('its board: a card moved to another group', used.cards),
      times('its calendar: all events', used.events),
      times('a column turned from texts into numbers', used.conversions),
    ];
  } finally {
    await browser.kill();
    await corePage.close();
    rmSync(profile, { recursive: true, force: true, maxRetries: 5 });
  }
}

/** The page's own memory, with that of its worker, in MB. Undefined where the system doesn't tell. */
async function memoryOf(page: Page): Promise<number | undefined> {
  // SystemInfo belongs to the browser as a whole, so the session is opened on the browser and not
  // on the page.
  const system = await page.context().browser()!.newBrowserCDPSession();
  const { processInfo } = await system.send('SystemInfo.getProcessInfo');
  const renderers = processInfo.filter(({ type }) => type === 'renderer');
  try {
    // Private_Dirty counts what a process has written and shares with no other. The file gives kB,
    // so 150,000 become 150 MB. Without /proc the reading throws, and the answer is undefined.
    const sizes = renderers.map(({ id }) => {
      const memory = readFileSync(`/proc/${id}/smaps_rollup`, 'utf8');
      return Number(/^Private_Dirty:\s+(\d+)/m.exec(memory)![1]) / 1000;
    });
    // A dedicated worker lives in the process of its page, so one renderer holds both. The largest
    // is taken for it.
    return Math.max(...sizes);
  } catch {
    return undefined;
  }
}

// What follows runs in the page.

async function fillTable(): Promise<string> {
  const core = new window.WorkerCore();
  await core.init('/bench');
  await core.send('SignUp', { email: 'a@b.c', password: 'x' });
  const { workspaceId: parentViewId } = await core.send('GetCurrentWorkspaceSetting');
  const { id: viewId } = await core.send('CreateView', { parentViewId, name: 'Table', layout: 1 });
  const { id: name } = await core.send('GetPrimaryField', { value: viewId });
  const { items } = await core.send('GetFields', { viewId });
  const { id: date } = items.find(({ name }) => name === 'Date')!;
  for (let row = 0; row < 99_997; row++) {
    const cellDataByFieldId = { [name]: `${row}`, [date]: `${1_800_000_000 + row * 60}` };
    const created = core.send('CreateRow', { viewId, data: { cellDataByFieldId } });
    // Waiting for each row would cost a round trip every time, and not waiting at all would pile
    // up nearly 100,000 requests at once. So the loop pauses at rows 0, 1,000, 2,000 and so on.
    if (row % 1000 === 0) await created;
  }
  for (let copies = 0; copies < 9; copies++) await core.send('DuplicateField', { viewId, fieldId: name });
  return viewId;
}

/**
 * One core serves all six rounds, so the first round alone meets a core that hasn't been asked for
 * this table yet.
 */
async function openTable(viewId: string): Promise<number[]> {
  const core = new window.WorkerCore();
  await core.init('/bench');
  Object.assign(window, { core });
  // The message `{ value: viewId }` written by hand: 10 is the protobuf tag of field 1 with a
  // length, then come the length and the bytes. This holds for ASCII ids of fewer than 128
  // characters, whose length fits into one byte.
  const payload = new Uint8Array([10, viewId.length, ...new TextEncoder().encode(viewId)]);
  const times: number[] = [];
  for (let round = 0; round < 6; round++) {
    const begin = performance.now();
    // As bytes, or the page would need longer to decode the answer than the core to give it.
    await core.sendBytes('GetDatabase', payload);
    // Sent together once the database has come, so this part lasts as long as the slowest of the
    // four.
    await Promise.all([
      core.send('GetFields', { viewId }),
      core.send('GetAllFieldSettings', { value: viewId }),
      core.send('GetDatabaseSetting', { value: viewId }),
      core.send('GetGroups', { value: viewId }),
    ]);
    times.push(performance.now() - begin);
  }
  return times;
}

/**
 * The order of the steps counts. Cells are read and written before their field changes its type,
 * and the view gets another layout before the groups and again before the events are asked for.
 */
async function useTable(viewId: string) {
  const { core } = window as unknown as { core: InstanceType<typeof window.WorkerCore> };
  const { rows } = await core.send('GetDatabase', { value: viewId });
  const { items: fields } = await core.send('GetFields', { viewId });
  const fieldId = fields[5]!.id;
  const { timed } = window;
  // Jumps through the table so that neighbouring rounds touch rows far apart. With 100,000 rows,
  // round 1 gives row 7,919 and round 13 gives 102,947 % 100,000 = 2,947. The two numbers share no
  // divisor, so no row comes twice within these rounds.
  const rowId = (round: number) => rows[(round * 7919) % rows.length]!.id;
  const cells = await timed(300, (n) => core.send('GetCell', { viewId, fieldId, rowId: rowId(n) }));
  const writes = await timed(100, (n) =>
    core.send('UpdateCell', { viewId, fieldId, rowId: rowId(n), cellChangeset: `written ${n}` }),
  );
  const newRows = await timed(50, () => core.send('CreateRow', { viewId }));
  const middle = rows[50_000]!.id;
  // `rows` is the list as it was read at the start. It doesn't follow the moves, so each round
  // names another row.
  const moves = await timed(20, (n) =>
    core.send('MoveRow', { viewId, fromRowId: rows[n]!.id, toRowId: middle }),
  );
  // Once only, as a second round would find the field already converted.
  const conversions = await timed(1, () => core.send('UpdateFieldType', { viewId, fieldId, fieldType: 1 }));

  await core.send('UpdateView', { viewId, layout: 2 });
  const payload = new Uint8Array([10, viewId.length, ...new TextEncoder().encode(viewId)]);
  const groups = await timed(3, () => core.sendBytes('GetGroups', payload));
  // Asked for again outside the timing, this time decoded, to get the ids of the first two groups.
  const { items } = await core.send('GetGroups', { value: viewId });
  const [from, to] = items.map(({ groupId }) => groupId);
  const cards = await timed(5, (n) =>
    core.send('MoveGroupRow', { viewId, fromRowId: rowId(n), fromGroupId: from, toGroupId: to }),
  );
  await core.send('UpdateView', { viewId, layout: 3 });
  const events = await timed(3, () => core.sendBytes('GetAllCalendarEvents', payload));
  return { cells, writes, rows: newRows, moves, conversions, groups, cards, events };
}
