/*
 * Writes a party plan into a store by sending requests to the core: a document, a table, and a
 * board and a calendar that show the table's rows. The function that does so runs inside a browser
 * page, so it gets the sample as its argument and can use no other value of this module. Its
 * requests build on each other, since later ones need the ids that earlier ones return.
 */
import type { Page } from 'playwright-core';
import { fillStoreBy } from '../../bench/fill_store.ts';

/** The day on which the picture is taken. */
export const today = new Date(2027, 4, 12, 9, 41);

/**
 * Seconds since 1970 as text, for noon on a day of May 2027, as months count from 0. Noon leaves
 * hours on both sides before another time zone would make it another date.
 */
const day = (date: number) => `${new Date(2027, 4, date, 12).getTime() / 1000}`;

const sample = {
  page: [
    ['callout', 'Saturday, 4 pm, behind the house. Bring a cushion!', { icon: '🎈' }],
    ['heading', 'Still to do', { level: 2 }],
    ['todo_list', 'Borrow the long table', { checked: true }],
    ['todo_list', 'String up the lights', { checked: true }],
    ['todo_list', 'Ask Noor for her lemonade', { checked: false }],
    ['todo_list', 'Tell the neighbours', { checked: false }],
    ['heading', 'Lemonade for twenty', { level: 2 }],
    ['bulleted_list', 'Thirty lemons', {}],
    ['bulleted_list', 'A bunch of mint', {}],
    ['bulleted_list', 'As much ice as fits', {}],
    ['quote', 'Summer is what happens on the lawn.', {}],
  ] as const,
  rows: [
    ['Invite everybody', 'Done', day(3)],
    ['Hang the lanterns', 'Done', day(7)],
    ['Mow the lawn', 'In progress', day(12)],
    ['Bake two cakes', 'In progress', day(14)],
    ['Choose the music', 'In progress', day(12)],
    ['Buy the lemons', 'To do', day(14)],
    ['Fetch the ice', 'To do', day(15)],
    ['Light the grill', 'To do', day(15)],
    ['Wash the glasses', 'To do', day(16)],
    ['Return the table', 'To do', day(18)],
  ] as const,
};

/**
 * All four are ids of views. The board and the calendar are children of the table.
 */
export interface SamplePages {
  readonly page: string;
  readonly table: string;
  readonly board: string;
  readonly calendar: string;
}

/** Signs a guest in who plans a party. Gives the ids of what they have written. */
export const planParty = (page: Page) => fillStoreBy(page, fill, sample);

/** Runs in a page that has the core and nothing else. */
async function fill({ page, rows }: typeof sample): Promise<SamplePages> {
  const core = new window.WorkerCore();
  await core.init('/nuvex/data');
  const { workspaceId } = await core.send('SignUp', { name: 'Me', email: 'a@b.c', password: 'x' });
  const setIcon = (viewId: string, value: string) => core.send('UpdateViewIcon', { viewId, icon: { value } });

  const { id: documentId } = await core.send('CreateView', {
    parentViewId: workspaceId,
    name: 'Garden party',
  });
  await setIcon(documentId, '🍋');
  const { pageId } = await core.send('OpenDocument', { documentId });
  const cover = { cover_selection_type: 'CoverType.color', cover_selection: '0xfffff2cd' };
  // Each block names the one before it: b0 has an empty prevId, b1 follows b0, and so on. This
  // chain carries the order, so an id must not occur twice in the document.
  const blocks = page.map(([ty, insert, more], index) => ({
    payload: {
      block: {
        id: `b${index}`,
        ty,
        data: JSON.stringify({ ...more, delta: [{ insert }] }),
        childrenId: `c${index}`,
      },
      parentId: pageId,
      prevId: index ? `b${index - 1}` : '',
      textId: `t${index}`,
    },
  }));
  const update = { action: 1, payload: { block: { id: pageId, data: JSON.stringify(cover) } } };
  await core.send('ApplyAction', { documentId, actions: [...blocks, update] });

  const { id: table } = await core.send('CreateView', {
    parentViewId: workspaceId,
    name: 'Party plan',
    layout: 1,
  });
  await setIcon(table, '🗓️');
  // Board and calendar pass this id on in their meta, which ties them to the table's rows instead
  // of a database of their own.
  const { value } = await core.send('GetDatabaseId', { value: table });
  const view = (name: string, layout: 2 | 3) =>
    core.send('CreateView', { parentViewId: table, name, layout, meta: { database_id: value } });
  const { items } = await core.send('GetFields', { viewId: table });
  // Counts on a new table having its text, select and date fields in this order. The cast checks
  // nothing when it runs.
  const [name, state, date] = items.map(({ id }) => id) as [string, string, string];
  const { rows: blank } = await core.send('GetDatabase', { value: table });
  // Removes the rows that a new table comes with, so that only those of the sample are left.
  for (const { id: rowId } of blank) await core.send('DeleteRow', { viewId: table, rowId });
  for (const [text, chosen, time] of rows) {
    const data = { cellDataByFieldId: { [name]: text, [date]: time } };
    const { id: rowId } = await core.send('CreateRow', { viewId: table, data });
    const cellIdentifier = { viewId: table, fieldId: state, rowId };
    const { options } = await core.send('GetSelectOptionCellData', cellIdentifier);
    // A cell stores ids of options, not their names. A name that no option has gives an empty
    // list, and the row would stay without a state.
    const insertOptionIds = options.filter((option) => option.name === chosen).map(({ id }) => id);
    await core.send('UpdateSelectOptionCell', { cellIdentifier, insertOptionIds });
  }
  const board = await view('Board', 2);
  await core.send('SetLayoutSetting', {
    viewId: board.id,
    layoutType: 1,
    board: { hideUngroupedColumn: true, collapseHiddenGroups: true },
  });
  const calendar = await view('Calendar', 3);
  return { page: documentId, table, board: board.id, calendar: calendar.id };
}
