/*
 * Fills a core with a workspace of 10,000 pages and times single requests on it: reading,
 * renaming, copying and deleting. Pages are made in hundreds, first at the top and then within the
 * chapters. The returned object's entries run from top to bottom, one awaited after the other, so
 * the reads and renames come before the steps that add or remove pages.
 */
import { inCoreBrowser } from './core_browser.ts';
import { type Measurement, median } from './measurement.ts';

/** The core with a workspace of 10,000 pages. */
export default async function measurePageTree(): Promise<Measurement[]> {
  const times = await inCoreBrowser(async () => {
    const core = new window.WorkerCore();
    await core.init('/bench');
    await core.send('SignUp', { email: 'a@b.c', password: 'x' });
    const { timed } = window;

    const { id: workspaceId } = await core.send('ReadCurrentWorkspace');
    const numbers = Array.from({ length: 100 }, (_, n) => n);
    const createHundred = (parentViewId: string) =>
      Promise.all(numbers.map((n) => core.send('CreateView', { parentViewId, name: `Page ${n}` })));
    const chapters = await createHundred(workspaceId);
    // The first chapter stays empty: 100 at the top and 99 × 100 within them make 10,000. The
    // hundreds go one after the other, while the requests within each are sent together.
    for (const { id } of chapters.slice(1)) await createHundred(id);
    const chapter = chapters[1]!.id;
    const [page] = (await core.send('GetView', { value: chapter })).childViews;
    // The number in the name makes each rename a real change.
    const rename = (viewId: string) => (n: number) => core.send('UpdateView', { viewId, name: `Name ${n}` });

    // The + 1 passes over the empty first chapter. Deletion uses + 2 to leave alone the chapter
    // that was renamed and copied, and takes another one each time. The tree is read as bytes and
    // then decoded, so that the difference shows the cost of decoding.
    return {
      page: await timed(50, (n) => core.send('GetView', { value: chapters[n + 1]!.id })),
      renameAtTop: await timed(50, rename(chapter)),
      renameWithin: await timed(50, rename(page!.id)),
      tree: await timed(15, () => core.sendBytes('ReadCurrentWorkspace')),
      treeAndDecoding: await timed(15, () => core.send('ReadCurrentWorkspace')),
      copy: await timed(5, () => core.send('DuplicateView', { id: chapter })),
      deletion: await timed(5, (n) => core.send('DeleteView', { items: [chapters[n + 2]!.id] })),
    };
  });
  return [
    { name: 'a page with 100 below it, among 10,000', value: median(times.page), unit: 'ms', limit: 10 },
    { name: 'rename a page at the top', value: median(times.renameAtTop), unit: 'ms', limit: 10 },
    { name: 'rename a page within another', value: median(times.renameWithin), unit: 'ms', limit: 10 },
    { name: 'the whole tree of 10,000 pages', value: median(times.tree), unit: 'ms', limit: 100 },
    { name: 'the same, decoded by the app', value: median(times.treeAndDecoding), unit: 'ms' },
    { name: 'copy a page with 100 below it', value: median(times.copy), unit: 'ms' },
    { name: 'delete a page with 100 below it', value: median(times.deletion), unit: 'ms' },
  ];
}
