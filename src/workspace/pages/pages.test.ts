/*
 * Checks that an address can be read back, that a damaged one yields only its sound parts, and
 * that opening and closing pages moves them among the latest and the recent. The address tests
 * call plain functions. The last one sends its calls to a core in memory and opens pages on a
 * stack that lists them in `workspace.pages`, where `close` resolves the push that `pushViewPage`
 * waits for.
 */
import { beforeEach, expect, test } from 'vitest';
import { send } from '~/bridge/dispatch.ts';
import { addressOf, readAddress } from '~/ui_kit/stack/address.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { settled, WorkspaceInMemory } from '../testing/workspace_in_memory.ts';
import { pushViewPage } from './push_view_page.ts';
import { readViewAddress, viewAddress } from './view_address.ts';

test('an address leads back to what it was made for, in every layout', () => {
  const name = 'Grüße & 50% "mehr"';
  for (const [layout, path] of [
    [ViewLayoutPB.Document, '/docs'],
    [ViewLayoutPB.Grid, '/grid'],
    [ViewLayoutPB.Board, '/board'],
    [ViewLayoutPB.Calendar, '/calendar'],
  ] as const) {
    const pageArguments = { rowId: 'row-1', tabId: 'tab-1' };
    const address = readAddress(viewAddress({ id: 'a-1_B', name, layout }, pageArguments));
    expect(address.path).toBe(path);
    const expected = { id: 'a-1_B', title: name, arguments: pageArguments };
    expect(readViewAddress(address.parameters)).toEqual(expected);
  }
  expect(viewAddress({ id: 'abc', name: 'Notes', layout: 0 })).toBe('/docs?id=abc&title=Notes');
});

// A refused id makes the whole answer undefined, while behind a sound id the arguments shrink to
// an empty object at worst. `null` is replaced by one, `{` throws and is caught, and `<b>` fails
// the id pattern. A sound `row_id` survives beside a broken `tab_id`.
test.each([
  ['', undefined],
  ['id=', undefined],
  ['id=../secret', undefined],
  [`id=${'a'.repeat(1_000)}`, undefined],
  ['id=abc', {}],
  ['id=abc&arguments=null', {}],
  ['id=abc&arguments={', {}],
  ['id=abc&arguments=[1]', {}],
  ['id=abc&arguments={"row_id":5}', {}],
  ['id=abc&arguments={"row_id":"<b>"}', {}],
  ['id=abc&arguments={"row_id":"r","other":1}', { rowId: 'r' }],
  ['id=abc&arguments={"row_id":"r","tab_id":{}}', { rowId: 'r' }],
])('of the address "%s" only what is sound counts', (query, expected) => {
  expect(readViewAddress(new URLSearchParams(query))?.arguments).toEqual(expected);
});

test('an address that no page has, or with what its page doesn’t read, fails the type check', () => {
  expect([
    addressOf('/emoji_picker', { title: 'A & B' }),
    addressOf('/emoji_picker', {}),
    // @ts-expect-error
    addressOf('/nowhere', { title: 'A' }),
    // @ts-expect-error
    addressOf('/emoji_picker', { name: 'A' }),
  ]).toEqual(['/emoji_picker?title=A+%26+B', '/emoji_picker', '/nowhere?title=A', '/emoji_picker?name=A']);
});

let workspace: WorkspaceInMemory;
beforeEach(async () => {
  workspace = await WorkspaceInMemory.start();
});

test('an opened page is the latest at once; closed, it is the first among the recent', async () => {
  const open = async (name: string) => {
    const view = await send('CreateView', { parentViewId: workspace.id, name });
    if (view.kind === 'failure') throw new Error(view.failure.msg);
    // Resolves only once the page is closed, so awaiting it here would hang the test.
    void pushViewPage(view.value);
    return view.value.id;
  };
  const recent = async () => {
    // `pushViewPage` doesn't wait for the core to note a recent page, so those calls must be
    // answered first.
    await settled();
    const answer = await send('ReadRecentViews');
    return answer.kind === 'success' && answer.value.items.slice(-2).map(({ name }) => name);
  };
  const first = await open('First');
  expect(workspace.pages).toMatchObject([{ address: `/docs?id=${first}&title=First` }]);
  const second = await open('Second');
  const setting = await send('GetCurrentWorkspaceSetting');
  expect(setting).toMatchObject({ value: { latestView: { id: second } } });
  expect(await recent()).toEqual(['First', 'Second']);
  workspace.pages[1]?.close();
  expect(await recent()).toEqual(['First', 'Second']);
  // Closing adds a page to the recent ones again. Second stood last already, but First now moves
  // behind it.
  workspace.pages[0]?.close();
  expect(await recent()).toEqual(['Second', 'First']);
});
