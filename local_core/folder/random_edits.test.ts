/*
 * Sends random edits to a core and checks that a screen which just follows the notifications ends
 * up with the same pages as one that reads everything afresh. Each edit turns numbers into pages
 * and options, so a run is fully described by its numbers. A `TreeMirror` plays the listening
 * screen: it starts from one reading, hears the notifications after each edit, and remembers the
 * ids it has seen, from which the next edits choose.
 */
import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { insert, remove } from '../document/testing/test_document.ts';
import { CoreFailure } from '../testing/core_client.ts';
import { TestCore } from '../testing/test_core.ts';
import { freshlyRead, TreeMirror } from './testing/tree_mirror.ts';

/** An edit of the pages that the three numbers choose, among all that there ever were. */
type Edit = (
  core: TestCore,
  page: (choice: number) => string,
  a: number,
  b: number,
  c: number,
) => Promise<unknown>;

/**
 * A remainder of 0 leaves the index out, so the page goes last; 1 to 3 are sent as they are. A
 * third of the values of `b` make a grid.
 */
const create: Edit = (core, page, a, b, c) =>
  core.send('CreateView', {
    parentViewId: page(a),
    name: `Page ${b}`,
    index: c % 4 || undefined,
    layout: b % 3 === 0 ? ViewLayoutPB.Grid : ViewLayoutPB.Document,
  });
const move: Edit = (core, page, a, b, c) =>
  core.send('MoveNestedView', {
    viewId: page(a),
    newParentId: page(b),
    prevViewId: c % 3 === 0 ? undefined : page(c),
  });

/** A block in the text of one page that shows another. */
const show: Edit = async (core, page, a, b, c) => {
  const documentId = page(a);
  const { pageId } = await core.send('OpenDocument', { documentId });
  const data = JSON.stringify({ view_id: page(b) });
  // With just three block ids, `takeBack` has a good chance to hit a block that was put in before.
  const block = insert(`block ${c % 3}`, pageId, '', { ty: 'grid', data });
  await core.send('ApplyAction', { documentId, actions: [block] });
};
const takeBack: Edit = async (core, page, a, _, c) => {
  const { action, payload } = remove(`block ${c % 3}`);
  await core.send('ApplyAction', {
    documentId: page(a),
    actions: [{ action, payload: { ...payload, withTable: true } }],
  });
};

/**
 * An edit that is listed more than once is chosen more often: `show` takes 3 of the 20 entries.
 */
const edits: Edit[] = [
  show,
  show,
  show,
  takeBack,
  create,
  create,
  create,
  move,
  move,
  (core, page, a, b) => core.send('UpdateView', { viewId: page(a), name: `Name ${b}` }),
  (core, page, a, b) => core.send('UpdateViewIcon', { viewId: page(a), icon: { value: ['🌱', ''][b % 2]! } }),
  (core, page, a) => core.send('DuplicateView', { id: page(a) }),
  (core, page, a, b) => core.send('DeleteView', { items: [page(a), page(b)] }),
  (core, page, a) => core.send('DeleteView', { items: [page(a)] }),
  (core, page, a) => core.send('RestoreTrashItem', { id: page(a) }),
  (core, page, a) => core.send('RestoreTrashItem', { id: page(a) }),
  (core, page, a) => core.send('PermanentlyDeleteTrashItem', { items: [{ id: page(a) }] }),
  (core, page, a, b) => core.send('ToggleFavorite', { items: [page(a), page(b)] }),
  (core, page, a, b) =>
    core.send('UpdateRecentViews', { viewIds: [page(a), page(b)], addInRecent: b % 4 > 0 }),
  (core, _, a) => core.send(a % 3 === 0 ? 'RecoverAllTrashItems' : 'ReadFavorites'),
];

/**
 * The first number chooses the edit, and `nat` includes its upper bound, hence the `- 1`. The
 * other three become `a`, `b` and `c`.
 */
const steps = fc.array(fc.tuple(fc.nat(edits.length - 1), fc.nat(999), fc.nat(999), fc.nat(999)), {
  minLength: 30,
  maxLength: 60,
});

test('screens that only listen know what a fresh reader sees', async () => {
  await fc.assert(
    fc.asyncProperty(steps, async (chosen) => {
      const core = await TestCore.withGuest();
      const { id, views } = await core.send('ReadCurrentWorkspace');
      const { items } = await core.send('ReadRecentViews');
      const recents = items.map((view) => view.id);
      const mirror = new TreeMirror(core, id, views, recents);
      for (const [edit, ...choices] of chosen) {
        // Built anew for each edit, as pages keep coming. Ids of deleted pages stay in, so that
        // edits also meet pages in the trash or gone. With three ids, choice 7 takes index 1, the
        // first page behind the workspace.
        const ids = [id, ...mirror.everSeen];
        try {
          await edits[edit]!(core, (choice) => ids[choice % ids.length]!, ...choices);
        } catch (failure) {
          // Many random edits are rightly refused, and those must tell nothing. Any other failure
          // ends the test.
          if (!(failure instanceof CoreFailure)) throw failure;
          expect(core.notifications).toEqual([]);
        }
        // Taking the notifications also empties the list, which the check after a refusal relies
        // on.
        await mirror.hear(core.takeNotifications());
      }
      expect(mirror.shown()).toEqual(await freshlyRead(core));
      await core.core.stop();
    }),
    { numRuns: 30, endOnFailure: true },
  );
});
