/*
 * Checks when views of databases open and close, by counting the requests that reach a core in
 * memory and by looking at the state left behind. It covers shared holding, closing while an
 * opening is under way, and opening again after a refusal.
 */
import { expect, test } from 'vitest';
import { send } from '~/bridge/dispatch.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { answerOf, DatabaseInMemory } from '../testing/database_in_memory.ts';
import { OpenDatabases } from './open_databases.ts';

/** Long enough for whoever takes over, and for all that follows from it. */
async function aMoment(): Promise<void> {
  // A release closes the view from a timer without delay; 5 milliseconds let that run first.
  await new Promise((resolve) => setTimeout(resolve, 5));
  await settled();
}

test('all who hold a view share one, which is open from the first to the last', async () => {
  const { core, grid } = await DatabaseInMemory.start();
  const databases = new OpenDatabases();
  const requests = () =>
    ['GetDatabase', 'CloseView'].map((event) => core.requests.filter((each) => each.event === event).length);
  // The grid from the start is another controller with requests of its own, so later counts are
  // compared with these.
  const [opened, closed] = requests() as [number, number];

  const releaseFirst = databases.hold(grid.viewId);
  const releaseSecond = databases.hold(grid.viewId);
  releaseFirst();
  await aMoment();
  expect(requests()).toEqual([opened + 1, closed]);
  expect(databases.get(grid.viewId).state.rows).toHaveLength(3);

  releaseSecond();
  // The page that takes over holds it a moment later.
  const releaseThird = databases.hold(grid.viewId);
  await aMoment();
  // The view had a holder again when the timer ran, so it neither closed nor opened anew.
  expect(requests()).toEqual([opened + 1, closed]);

  releaseThird();
  await aMoment();
  expect(requests()).toEqual([opened + 1, closed + 1]);
  // The closed controller is still known by its id and opens again.
  databases.hold(grid.viewId);
  await aMoment();
  expect(databases.get(grid.viewId).state.rows).toHaveLength(3);
});

test('a closed view hears of nothing more, also not of what was on its way', async () => {
  const { core, grid } = await DatabaseInMemory.start();
  const { viewId } = grid;
  // Not awaited, so that closing comes while the opening is under way.
  const opening = grid.open();
  await grid.close();
  await opening;
  const { state } = grid;
  const asked = core.requestsOf('GetFieldSettings').length;
  expect(state.rows).toEqual([]);
  answerOf(await send('CreateField', { viewId }));
  answerOf(await send('CreateRow', { viewId }));
  await aMoment();
  // The same object and not just an equal one, so no change was applied at all.
  expect(grid.state).toBe(state);
  // A view that still listened would ask for the new field's settings.
  expect(core.requestsOf('GetFieldSettings')).toHaveLength(asked);
});

// These are the three requests whose refusal makes readView fail; one of filters or sorts is only
// logged.
test.each(['GetDatabase', 'GetFields', 'GetAllFieldSettings'] as const)(
  'a view without %s says why it can’t be shown, and can be opened again',
  async (event) => {
    const { core, grid } = await DatabaseInMemory.start();
    core.refuse(event, ErrorCode.Internal);
    await grid.open();
    expect(grid.state.loadingState).toMatchObject({ successOrFail: { failure: { msg: `No ${event}.` } } });
    core.allow(event);
    await grid.open();
    expect(grid.state.loadingState).toMatchObject({ successOrFail: { kind: 'success' } });
    expect(grid.state.rows).toHaveLength(3);
  },
);
