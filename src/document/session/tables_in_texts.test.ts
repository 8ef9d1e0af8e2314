/*
 * Plays out fixed stories and then random courses of cutting, pasting, linking, undoing, moving
 * and deleting tables in pages and in the notes of rows. One local core serves all tests, but each
 * test gets a new `TablesOnTrial`, through which its deeds go. A story waits with
 * `trial.settled()` where the core must have answered first, and leaves the wait out where the
 * deeds are meant to overtake the core. At the end `trial.differences()` has to come back empty.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { initNativeSdk } from '~/bridge/core_initialisation.ts';
import { send } from '~/bridge/dispatch.ts';
import { LocalCore } from '../../../local_core/local_core.ts';
import { MemoryHost } from '../../../local_core/testing/memory_host.ts';
import { type Clip, TablesOnTrial, type Text } from './testing/tables_on_trial.ts';
import { UnsteadyCore } from './testing/unsteady_core.ts';

const local = new LocalCore(new MemoryHost());
/**
 * The app talks to this wrapper, whose `delay` can be set, while each trial is given `local`
 * itself.
 */
const core = new UnsteadyCore(local);
let workspaceId: string;
let trial: TablesOnTrial;

beforeAll(async () => {
  await initNativeSdk(core, { custom_app_path: '/data' } as never);
  await send('SignUp', { email: 'guest@nuvex.io', name: 'Me', password: 'secret' });
  const workspace = await send('ReadCurrentWorkspace');
  if (workspace.kind === 'success') workspaceId = workspace.value.id;
});
afterAll(() => local.stop());
beforeEach(() => {
  // Some tests slow the core down, and it is shared, so the next one has to begin without a delay.
  core.delay = () => 0;
  trial = new TablesOnTrial(local, workspaceId);
});

/** Two pages, the first with a table that has something in it. */
async function begin() {
  const [old, other] = [await trial.page(), await trial.page()];
  const table = await trial.newTable(old);
  // Until the core has answered, the new block may not yet name a table of its own, so the writing
  // has to wait.
  await trial.settled();
  await trial.write(table);
  return { old, other, table };
}

async function deleteForGood(page: Text) {
  await trial.delete(page);
  await trial.deleteForGood(page);
}

const cases: Record<string, () => Promise<void>> = {
  'cut, not pasted until its old page is in the trash': async () => {
    const { old, other, table } = await begin();
    // Once this cut is stored, no text shows the table, and only the clip still names it when its
    // old page goes.
    const clip = trial.cut(old, table);
    await trial.settled();
    await trial.delete(old);
    const pasted = trial.paste(other, clip);
    await trial.settled();
    await trial.write(pasted);
    await trial.deleteForGood(old);
  },
  'pasted twice': async () => {
    const { old, other, table } = await begin();
    const clip = trial.cut(old, table);
    // Both blocks name the same table and arrive before the core has answered for either. Writing
    // in each of them afterwards would show rows that they share by mistake.
    const pasted = [trial.paste(other, clip), trial.paste(other, clip)];
    await trial.settled();
    for (const each of pasted) await trial.write(each);
    await deleteForGood(old);
  },
  'copied, and pasted over what was copied': async () => {
    const { old, table } = await begin();
    // Read before the paste, as the expectation needs the table from before and `receiveTables`
    // can change a node's attributes.
    const view = table.node.attributes.view_id;
    // The last argument names the block that is replaced. The new one stands for it with the same
    // table, the case in which `awaitTables` lets a block keep its table without waiting.
    const pasted = trial.paste(old, trial.copy(table), [table]);
    await trial.settled();
    expect(pasted.node.attributes.view_id).toBe(view);
  },
  'cut and pasted elsewhere while the core is slow': async () => {
    const { old, other, table } = await begin();
    const view = table.node.attributes.view_id;
    core.delay = () => 5;
    // An unrelated copy goes first, so the core still has other work when the cut and the paste
    // arrive.
    trial.paste(other, trial.copy(await trial.newTable(other)));
    const pasted = trial.paste(other, trial.cut(old, table));
    await trial.settled();
    expect(pasted.node.attributes.view_id).toBe(view);
  },
  'cut in one tab, pasted in another': async () => {
    const { old, other, table } = await begin();
    const view = table.node.attributes.view_id;
    const clip = trial.cut(old, table);
    await trial.openAgain();
    const pasted = trial.paste(other, clip);
    await trial.settled();
    expect(pasted.node.attributes.view_id).toBe(view);
    await deleteForGood(old);
  },
  'the cut undone after the paste, and done again': async () => {
    const { old, other, table } = await begin();
    const pasted = trial.paste(other, trial.cut(old, table));
    // Now the old place shows the table again, although the pasted block names it too. Both are
    // written in below, so they must have come apart by then.
    trial.undo(old);
    await trial.settled();
    for (const each of [table, pasted]) await trial.write(each);
    trial.redo(old);
    trial.undo(old);
  },
  'a new table undone, and done again': async () => {
    const { old, table } = await begin();
    // Looks up the view id anew at each call, so it follows the node rather than the table that it
    // had at first.
    const items = async () => {
      const trash = await send('ListTrashItems');
      return (
        trash.kind === 'success' && trash.value.items.some(({ id }) => id === table.node.attributes.view_id)
      );
    };
    trial.undo(old);
    await trial.settled();
    expect(await items()).toBe(true);
    trial.redo(old);
    await trial.settled();
    expect(await items()).toBe(false);
  },
  'a copy undone before it is stored, and done again': async () => {
    const { old, other, table } = await begin();
    core.delay = () => 5;
    const copy = trial.paste(other, trial.copy(table));
    // Undone and done again before the core's delayed answer, which therefore meets a block that
    // has gone and come back. It is still the same node, so it can receive its table.
    trial.undo(other);
    trial.redo(other);
    await trial.settled();
    await trial.write(copy);
    trial.undo(other);
    await trial.settled();
    await deleteForGood(old);
    // The original is gone for good by now, so the copy that comes back has to live from its own
    // rows.
    trial.redo(other);
  },
  'another view of a table, copied and undone': async () => {
    const { old, other, table } = await begin();
    const link = await trial.newLink(other, table);
    await trial.settled();
    await trial.write(trial.paste(old, trial.copy(link)));
    trial.undo(other);
    await trial.settled();
    trial.redo(other);
  },
  'a page and a row duplicated': async () => {
    const { old, other, table } = await begin();
    // The notes of a row are a text like a page, and can show tables themselves.
    const notes = await trial.notes(table, 1);
    const inner = await trial.newTable(notes);
    await trial.settled();
    await trial.write(inner);
    // The inner table now hangs under another page, while the notes still show it. Duplicating the
    // row and the page has to find it there all the same.
    await trial.move(inner, other);
    await trial.duplicateRow(table, 1);
    const copy = await trial.duplicate(old);
    await trial.write(copy.blocks[0]!);
    await trial.write(inner);
    await deleteForGood(other);
    await deleteForGood(copy);
  },
  'pasted into the notes of one of its own rows': async () => {
    const { old, other, table } = await begin();
    const notes = await trial.notes(table, 0);
    // The copy now lies within row 0 of the table that it was made from, so the outer table takes
    // it along when it is cut.
    const inside = trial.paste(notes, trial.copy(table));
    await trial.settled();
    await trial.write(inside);
    trial.paste(other, trial.cut(old, table));
    await trial.settled();
    await deleteForGood(old);
    await trial.duplicateRow(inside, 0);
  },
  'cut from the notes of a row that is then deleted': async () => {
    const { old, other, table } = await begin();
    const notes = await trial.notes(table, 0);
    const inner = await trial.newTable(notes);
    await trial.settled();
    await trial.write(inner);
    const pasted = trial.paste(other, trial.cut(notes, inner));
    await trial.settled();
    // The inner table has left these notes before their row is deleted, so it must still take
    // writing afterwards.
    await trial.deleteRow(table, 0);
    await trial.write(pasted);
    await deleteForGood(old);
  },
  'moved in the tree to a page that is then deleted': async () => {
    const { other, table } = await begin();
    // Only the place in the tree changes: the first page goes on showing the table, which must
    // outlive the page it was moved to.
    await trial.move(table, other);
    await deleteForGood(other);
  },
  'shown by a page in the trash alone': async () => {
    const { old, other, table } = await begin();
    await trial.move(table, other);
    // From here on, the only page that shows the table lies in the trash, and it must find the
    // table again when restored.
    await trial.delete(old);
    await deleteForGood(other);
    await trial.restore(old);
  },
};

describe('a table belongs to the text that shows it', () => {
  test.each(Object.entries(cases))('%s', async (_, work) => {
    await work();
    expect(await trial.differences()).toEqual([]);
  });
});

/** What somebody does next, with a text and a table in it that the numbers choose. */
type Deed = (text: Text, choice: number, clips: Clip[]) => unknown;
type Block = Text['blocks'][number];

const withBlock =
  (work: (text: Text, block: Block, choice: number, clips: Clip[]) => unknown): Deed =>
  (text, choice, clips) => {
    // The remainder keeps any number in range: with 3 blocks, 7 chooses the one at index 1.
    // Without blocks the index is NaN, so nothing is found and the deed is passed over.
    const block = text.blocks[choice % text.blocks.length];
    return block && trial.isWhole(block) ? work(text, block, choice, clips) : undefined;
  };
const ofPage =
  (work: (page: Text) => unknown): Deed =>
  (text) =>
    text.owner ? undefined : work(text);

const paste =
  (isInList: boolean): Deed =>
  (text, choice, clips) => {
    const clip = clips[choice % clips.length];
    return clip && trial.paste(text, clip, [], isInList);
  };
/**
 * The newest clip goes to the front, so index 0 is what was cut or copied last.
 */
const cut = withBlock((text, block, _, clips) => clips.unshift(trial.cut(text, block)));
const write = withBlock((_, block) => trial.write(block));

/**
 * Made once and kept by name, because `quick` recognises a deed by identity; another
 * `paste(false)` in the list would be waited for.
 */
const [pasteHere, pasteInList] = [paste(false), paste(true)];
/** These are done without waiting until the core has stored the deed before. */
const quick = new Set<Deed>([pasteHere, pasteInList]);

/**
 * A deed that stands here several times is drawn more often: writing three times as often as
 * opening again.
 */
const deeds: Deed[] = [
  () => trial.page(),
  (text) => trial.newTable(text),
  (text) => trial.newTable(text),
  withBlock(async (_, block, choice) => {
    const other = trial.open[choice % trial.open.length]!;
    if (trial.canBeLinked(block)) await trial.newLink(other, block);
  }),
  write,
  write,
  write,
  cut,
  cut,
  withBlock((_text, block, _, clips) => clips.unshift(trial.copy(block))),
  pasteHere,
  pasteHere,
  pasteInList,
  withBlock((text, block, choice, clips) => {
    const clip = clips[choice % clips.length];
    if (clip) trial.paste(text, clip, [block]);
  }),
  (text) => trial.undo(text),
  (text) => trial.undo(text),
  (text) => trial.redo(text),
  withBlock((_, block, choice) => trial.notes(block, choice % block.table.rows.length)),
  withBlock((_, block, choice) => trial.move(block, trial.open[choice % trial.open.length]!)),
  withBlock((_, block, choice) => trial.deleteRow(block, choice % block.table.rows.length)),
  withBlock((_, block, choice) => trial.duplicateRow(block, choice % block.table.rows.length)),
  ofPage((page) => trial.duplicate(page)),
  ofPage((page) => trial.delete(page)),
  ofPage((page) => trial.delete(page)),
  () => trial.openAgain(),
  () => trial.inTrash[0] && trial.restore(trial.inTrash[0]),
  () => trial.inTrash[0] && trial.deleteForGood(trial.inTrash[0]),
];

/**
 * Each entry holds the index of a deed, a number that chooses the text and one that chooses within
 * it. `fc.nat` includes its limit, hence the length less one.
 */
const life = fc.array(fc.tuple(fc.nat(deeds.length - 1), fc.nat(999), fc.nat(999)), {
  minLength: 20,
  maxLength: 50,
});

// Runs 50 courses of 20 to 50 deeds. With `endOnFailure` the first failing course is reported as
// it is, without a search for a shorter one.
test('whatever people do, no row is lost, and none is shared that was not linked', async () => {
  await fc.assert(
    fc.asyncProperty(life, async (chosen) => {
      // `beforeEach` runs once for the whole test, not for each course, so every course needs its
      // own trial here.
      trial = new TablesOnTrial(local, workspaceId);
      await begin();
      let answers = 0;
      // The delays go 0, 1, 2, 0 and so on by count, so they add no chance of their own to a
      // course.
      core.delay = () => answers++ % 3;
      const clips: Clip[] = [];
      for (const [deed, a, b] of chosen) {
        // When no text is open, the index is NaN and a new page is made instead.
        const text = trial.open[a % trial.open.length] ?? (await trial.page());
        if (!quick.has(deeds[deed]!)) await trial.settled();
        await deeds[deed]!(text, b, clips);
      }
      expect(await trial.differences()).toEqual([]);
    }),
    { numRuns: 50, endOnFailure: true },
  );
}, 120_000);
