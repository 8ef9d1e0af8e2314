/*
 * Damages copies of a stored workspace and checks that a core either reports the damage or still
 * has its pages, and that carrying over saves what can still be read. `beforeAll` fills one store
 * and keeps two snapshots of its files: `killed`, taken while the core still runs, and `closed`,
 * taken after it has stopped. The tests put copies of these on a fresh device, spoil them and
 * start a core there. Damage is drawn from seeded numbers, so a failing course can be repeated by
 * its number.
 */
import { afterAll, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { seeded } from '~/base/testing/chance.ts';
import { CoreStart } from '~/bridge/protocol/native_core.ts';
import { BlockActionTypePB } from '~proto/document_pb.ts';
import { ViewLayoutPB, type ViewPB } from '~proto/folder_pb.ts';
import { schema } from './schema.ts';
import type { Store } from './store/store.ts';
import { pageSize } from './store/store_file.ts';
import { Device } from './testing/device.ts';
import { TestCore } from './testing/test_core.ts';

/** Each course spoils a store in another way. 200 of them take some minutes: `DAMAGED_STORES=200 npm test -- damaged_stores`. */
const count = Number(process.env.DAMAGED_STORES ?? 30);
const folder = JSON.stringify({ custom_app_path: '/data' });

type Files = ReadonlyMap<string, Uint8Array>;
/**
 * Copies the bytes as well as the map. The tests overwrite bytes in place, and a shared array
 * would spoil the snapshot for the tests that follow.
 */
const copyOf = (files: Files) => new Map([...files].map(([name, bytes]) => [name, bytes.slice()]));

/** What was stored well before the end, by the pages' ids. */
const pages = new Map<string, { name: string; words?: string }>();
/** What stands only in the journal of a killed core. */
const lastPages = new Map<string, { name: string; words?: string }>();
let killed: Files;
let closed: Files;

beforeAll(async () => {
  // The checks wait for rest. The same ids and times make the same store each time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'performance', 'Date'], now: Date.UTC(2026, 8, 14) });
  // The courses count from 0, so -1 is a seed that none of them uses for its damage.
  const below = numbersOf(-1);
  vi.spyOn(crypto, 'getRandomValues').mockImplementation((values) => {
    const bytes = values as unknown as Uint8Array;
    for (let at = 0; at < bytes.length; at++) bytes[at] = below(256);
    return values;
  });
  const device = new Device();
  const core = await TestCore.start(undefined, device);
  await core.send('SignUp', { email: 'guest@nuvex.io', name: 'Me', password: 'secret' });
  const { id: workspace } = await core.send('ReadCurrentWorkspace');
  let parentViewId = workspace;
  // Pages 3, 7, 11 and so on become grids, the others documents with growing texts: page 0 holds
  // its sentence once, page 1 holds it 21 times and page 58 holds it 1161 times. So some texts fit
  // beside others, and some need several pages of the store.
  for (let n = 0; n < 60; n++) {
    const name = `Page ${n}`;
    const layout = n % 4 === 3 ? ViewLayoutPB.Grid : ViewLayoutPB.Document;
    const { id } = await core.send('CreateView', { parentViewId, name, layout });
    const words = layout === ViewLayoutPB.Document ? `Words of page ${n}. `.repeat(n * 20 + 1) : undefined;
    if (words) await write(core, id, words);
    (n < 50 ? pages : lastPages).set(id, { name, words });
    // Runs the timers that fall due within two seconds. The clock is not advanced again before
    // `killed` is copied, so pages 51 to 59 get no such rest.
    if (n === 50) await vi.advanceTimersByTimeAsync(2000);
    // Builds chains of five: page 1 stands in the workspace, page 2 in page 1, up to page 5 in
    // page 4, and page 6 begins in the workspace again.
    parentViewId = n % 5 ? id : workspace;
  }
  killed = copyOf(device.files);
  await core.core.stop();
  closed = copyOf(device.files);
});
afterAll(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Stores the words as one paragraph with the fixed id `text`. `expectWholePages` finds it under
 * that id and compares the same JSON, so both must build it alike.
 */
async function write(core: TestCore, documentId: string, words: string): Promise<void> {
  const { pageId: parentId } = await core.send('OpenDocument', { documentId });
  const data = JSON.stringify({ delta: [{ insert: words }] });
  const payload = { block: { id: 'text', ty: 'paragraph', data, childrenId: 'c' }, parentId };
  await core.send('ApplyAction', {
    documentId,
    actions: [{ action: BlockActionTypePB.Insert, payload }],
  });
}

/** Random whole numbers below `limit`, always the same ones for the same course. */
function numbersOf(course: number): (limit: number) => number {
  const random = seeded(course);
  return (limit) => Math.floor(random() * limit);
}

/** Cuts one of the files short, or overwrites it in places. */
function spoil(files: Map<string, Uint8Array>, course: number): void {
  const below = numbersOf(course);
  const used = [...files].filter(([, bytes]) => bytes.length > 4096);
  const [name, bytes] = used[below(used.length)]!;
  // Zeros behind the last other byte are not counted, so that the damage begins within the written
  // part and not in unused space.
  const end = bytes.findLastIndex((byte) => byte !== 0) + 1;
  // Kind 0 cuts the file, 1 writes zeros and 2 writes random bytes. The order of the calls to
  // `below` decides what a course does, so another call in between would change the damage of the
  // known courses.
  const kind = below(3);
  if (kind === 0) return void files.set(name, bytes.slice(0, below(end)));
  for (let places = 1 + below(3); places > 0; places--) {
    const from = below(end);
    // Places may overlap, and one near the end stops there: with `end` at 10,000 and `from` at
    // 9,900, a length of 512 spoils 100 bytes.
    const to = Math.min(end, from + [8, 512, 4096, 20_000][below(4)]!);
    for (let at = from; at < to; at++) bytes[at] = kind === 1 ? 0 : below(256);
  }
}

/** All words that SQLite reads, until it meets the damage. Each stands behind the id of its page. */
function readableWords(store: Store): string[] {
  const found: string[] = [];
  for (const sql of [
    'SELECT id, name AS words FROM views',
    'SELECT document_id AS id, data AS words FROM blocks WHERE json_valid(data)',
  ]) {
    // An error ends only its own query. What was found before it is kept, and the other table is
    // still read.
    try {
      for (const { id, words } of store.rows<{ id: string; words: string }>(sql)) {
        // With more of its id damaged, a row counts as noise.
        const damaged = id.match(/[\p{Cc}\uFFFD]/gu)?.length ?? 0;
        // Up to a quarter of the id may be control or replacement characters: of 20 characters,
        // five damaged ones pass and six do not.
        if (damaged * 4 <= id.length) found.push(id + words);
      }
    } catch {}
  }
  return found;
}

/** `lost` is a part of the store that is gone, with all that stood on it. */
async function expectWholePages(core: TestCore, lost?: Uint8Array, expected = [...pages]): Promise<void> {
  for (const [id, { name, words }] of expected) {
    // A page is excused if the lost bytes hold its id or the first 100 characters of its words.
    // Without `lost` none is excused.
    const isLost = [id, words?.slice(0, 100)].some(
      (text) => text && lost && Buffer.from(lost).includes(text),
    );
    if (isLost) continue;
    expect((await core.send('GetView', { value: id })).name).toBe(name);
    // Grids were stored without words, so only their name is compared.
    if (!words) continue;
    const { blocks } = await core.send('OpenDocument', { documentId: id });
    expect(blocks.text!.data).toBe(JSON.stringify({ delta: [{ insert: words }] }));
  }
}

/**
 * Compares nothing, but a view that can't be opened rejects its request and so fails the test.
 */
async function openAll(core: TestCore, views: readonly ViewPB[]): Promise<void> {
  for (const { id, layout, childViews } of views) {
    if (layout === ViewLayoutPB.Document) await core.send('OpenDocument', { documentId: id });
    else await core.send('GetDatabase', { value: id });
    await openAll(core, childViews);
  }
}

it.each(Array.from({ length: count }, (_, course) => course))(
  'tells of damage, or has everything; what is readable is carried over (%i)',
  async (course) => {
    const device = new Device();
    // Odd courses spoil the files of the killed core, even ones those of the closed core.
    const files = copyOf(course % 2 ? killed : closed);
    spoil(files, course);
    for (const [name, bytes] of files) device.files.set(name, bytes);
    const core = new TestCore(device);
    onTestFinished(() => core.core.stop());
    const code = await core.init('/data');
    let readable: string[] = [];
    if (code === CoreStart.Ready) {
      const damage = core.core.whenDamaged();
      await vi.advanceTimersByTimeAsync(20_000);
      // `setImmediate` is not among the faked timers, so this resolves by itself after the pending
      // promise steps. If no damage has been reported by then, `undefined` wins the race and the
      // pages must be whole. The default list leaves out `lastPages`, so the loss of those is not
      // noticed here.
      const unharmed = new Promise<undefined>((resolve) => setImmediate(resolve, undefined));
      if (!(await Promise.race([damage, unharmed]))) return expectWholePages(core);
      // Has to be read before `carryOver`, as the store is fetched anew after it. If the start
      // itself reports damage, the list stays empty and the comparison below demands nothing.
      readable = readableWords(core.core.store!);
    } else expect(code).toBe(CoreStart.Damaged);

    expect(await core.core.carryOver(folder)).toBe(CoreStart.Ready);
    const store = core.core.store!;
    const carried = new Set(readableWords(store));
    // Checked in one direction only: carrying over may find more rows than SQLite could read, but
    // not fewer.
    expect(readable.filter((words) => !carried.has(words))).toEqual([]);
    // SQLite answers a sound store with the single row `ok`, and the check of foreign keys with no
    // rows.
    expect(store.column('PRAGMA integrity_check')).toEqual(['ok']);
    expect(store.rows('PRAGMA foreign_key_check')).toEqual([]);
    if (carried.size === 0) return;
    const { id: parentViewId, views } = await core.send('ReadCurrentWorkspace');
    await openAll(core, views);
    await core.send('CreateView', { parentViewId, name: 'New' });

    // The damaged files still take up room after carrying over. Removing them must free more than
    // 100,000 bytes.
    const taken = device.used;
    await core.core.removeDamagedFiles(folder);
    expect(device.used).toBeLessThan(taken - 100_000);
  },
);

type Place = readonly [start: number, end: number];

/**
 * SQLite databases begin with this text. It is searched for anywhere in the file, because the
 * pool's head stands before it.
 */
const storeIn = (files: Files) =>
  [...files].find(([, bytes]) => Buffer.from(bytes).includes('SQLite format 3'))!;

/** Where the pages of a store stand in its file, behind the head that the pool gives each. */
function pagesOf(store: Uint8Array): Place[] {
  const places: Place[] = [];
  for (let start = 4096; start < store.length; start += pageSize) places.push([start, start + pageSize]);
  return places;
}

/**
 * Zeroes one place in a fresh copy of the closed store and carries over the rest, so that the
 * calls do not affect each other. The answer of `init` is not checked: damage may show at the
 * start or only later, and `carryOver` has to work in both cases.
 */
async function carriedOverWithout(name: string, place: Place): Promise<TestCore> {
  const device = new Device();
  for (const [file, bytes] of copyOf(closed)) device.files.set(file, bytes);
  device.files.get(name)!.fill(0, ...place);
  const core = new TestCore(device);
  onTestFinished(() => core.core.stop());
  await core.init('/data');
  expect(await core.core.carryOver(folder)).toBe(CoreStart.Ready);
  return core;
}

it('loses only what stands on a lost page, and nothing to which it leads', async () => {
  const [name, store] = storeIn(closed);
  // The first page, which lists the tables, and the branches of their trees.
  const leading = pagesOf(store).filter(([start], index) => index === 0 || [2, 5].includes(store[start]!));
  // SQLite marks the interior pages of an index with 2 and those of a table with 5. At least one
  // must be there beside the first page, or the loop would not test a lost branch.
  expect(leading.length).toBeGreaterThan(1);
  for (const place of leading) {
    const core = await carriedOverWithout(name, place);
    await expectWholePages(core, store.subarray(...place));
  }
});

it('loses nothing when it can’t read all of the steps that the store has taken', async () => {
  const [name, store] = storeIn(closed);
  for (const step of schema.steps) {
    const start = Buffer.from(store).indexOf(step.name);
    expect(start).toBeGreaterThan(0);
    // Nothing is passed as lost, so a damaged step name excuses no page.
    await expectWholePages(await carriedOverWithout(name, [start, start + 4]));
  }
});

it('finds the rows of a page that no longer says where they are', async () => {
  const [id] = [...pages].find(([, page]) => page.words)!;
  const [name, store] = storeIn(closed);
  const naming = pagesOf(store).filter(([start, end]) =>
    Buffer.from(store.subarray(start, end)).includes(id),
  );
  expect(naming.length).toBeGreaterThan(2);
  // The first eight bytes of a SQLite leaf page tell its kind, the number of its cells and where
  // their content starts. The cells themselves stay, so no page is excused.
  for (const [start] of naming) await expectWholePages(await carriedOverWithout(name, [start, start + 8]));
});

it('leaves each table its own page when the list of both is lost', async () => {
  const grids = [...pages].filter(([, { words }]) => !words).map(([id]) => id);
  const rowsOf = async (core: TestCore) => {
    const tables = await Promise.all(grids.map((value) => core.send('GetDatabase', { value })));
    return tables.map(({ rows }) => rows.map(({ id }) => id));
  };
  const device = new Device();
  for (const [file, bytes] of copyOf(closed)) device.files.set(file, bytes);
  const whole = new TestCore(device);
  await whole.init('/data');
  // An undamaged copy gives the expected ids, grouped by grid. A row that came into the wrong
  // table would show up as well as a lost one.
  const expected = await rowsOf(whole);
  await whole.core.stop();

  const [name, store] = storeIn(closed);
  // 13 marks a leaf page of a table in SQLite.
  const listing = pagesOf(store).filter(
    ([start, end]) => store[start] === 13 && Buffer.from(store.subarray(start, end)).includes(grids[0]!),
  );
  expect(listing.length).toBeGreaterThan(0);
  for (const place of listing) expect(await rowsOf(await carriedOverWithout(name, place))).toEqual(expected);
});

it('carries over a long text up to a lost page', async () => {
  // This is page 49, whose sentence of 18 characters stands 981 times: 17,658 characters in all.
  const [id, { words }] = [...pages].findLast(([, page]) => page.words)!;
  const [name, store] = storeIn(closed);
  // Its text begins beside others, and goes on alone on some more pages.
  const further = pagesOf(store).filter(
    ([start, end]) =>
      store[start] === 0 && Buffer.from(store.subarray(start, end)).includes(words!.slice(0, 50)),
  );
  // A SQLite overflow page begins with the number of the next one, highest byte first. In a store
  // this small that byte is 0, which is what the filter looks for.
  expect(further.length).toBeGreaterThan(1);
  for (const place of further) {
    const core = await carriedOverWithout(name, place);
    const { blocks } = await core.send('OpenDocument', { documentId: id });
    const left: string = JSON.parse(blocks.text!.data).delta[0].insert;
    expect(left.length).toBeGreaterThan(1000);
    // What is left must be an unbroken beginning of the text. Pieces from behind the lost page
    // would leave a gap unseen.
    expect(words!.startsWith(left)).toBe(true);
  }
});

it('loses nothing but one page of the store when an entry of the journal is damaged', async () => {
  const [name, journal] = [...killed].find(([, bytes]) =>
    Buffer.from(bytes.subarray(0, 100)).includes('-wal'),
  )!;
  const entrySize = 24 + pageSize;
  // The pool's head takes 4096 bytes and SQLite's journal header 32. Each entry then has 24 bytes
  // of its own before its page.
  const first = 4096 + 32;
  const count = Math.ceil((journal.findLastIndex((byte) => byte !== 0) - first) / entrySize);
  expect(count).toBeGreaterThan(50);
  // Takes every ninth entry and leaves at least 30 behind the damaged one, so the damage can't
  // pass for the end of the journal.
  for (let entry = 1; entry < count - 30; entry += 9) {
    const device = new Device();
    for (const [file, bytes] of copyOf(killed)) device.files.set(file, bytes);
    const start = first + entry * entrySize;
    device.files.get(name)!.fill(7, start + 1000, start + 1008);
    const core = new TestCore(device);
    expect(await core.init('/data')).toBe(CoreStart.Damaged);
    expect(await core.core.carryOver(folder)).toBe(CoreStart.Ready);
    // Here the last pages are demanded too, so the entries behind the damaged one must also be
    // used.
    await expectWholePages(core, journal.subarray(start, start + entrySize), [...pages, ...lastPages]);
    await core.core.stop();
  }
});

it('carries over what is left of a row whose head is damaged', async () => {
  const device = new Device();
  for (const [name, bytes] of copyOf(closed)) device.files.set(name, bytes);
  const long = [...pages].filter(([, page]) => page.words && page.words.length > 200);
  const [[id, { words }], [otherId, other]] = long as [(typeof long)[0], (typeof long)[0]];
  const textOf = (words?: string) => JSON.stringify({ delta: [{ insert: words }] });
  /** Changes what a head says of a text, or of the value behind it. */
  const spoilHead = (text: string, change: (bytes: Uint8Array, at: number) => void) => {
    // SQLite writes a text of n bytes as kind 13 + 2n, seven bits to a byte. The text of page 1
    // has 382 bytes, which gives 777 and the bytes 134 and 9. The texts chosen above are long
    // enough to need two bytes.
    const kind = 13 + 2 * text.length;
    const inHead = Buffer.from([128 + (kind >> 7), kind & 127]);
    for (const bytes of device.files.values()) {
      // `copyOf` gave each array a buffer of its own, so a position in the buffer is also one in
      // `bytes`. The head of a row stands before its values, hence the search backwards from the
      // text.
      const at = Buffer.from(bytes.buffer).indexOf(text);
      if (at >= 0) change(bytes, Buffer.from(bytes.buffer).lastIndexOf(inHead, at));
    }
  };
  spoilHead(textOf(words), (bytes, at) => bytes[at]!--);
  // There is no such kind of value.
  spoilHead(textOf(other.words), (bytes, at) => bytes.fill(11, at + 2, at + 3));
  const core = new TestCore(device);
  await core.init('/data');
  expect(await core.core.carryOver(folder)).toBe(CoreStart.Ready);
  const left = readableWords(core.core.store!);
  // One less in the first byte takes 128 from the kind and so 64 bytes from the text: 777 becomes
  // 649, and 382 bytes become 318. Four of those lost closed the JSON, so 60 characters of the
  // words are missing, and the JSON must be closed again.
  expect(left).toContain(id + textOf(words!.slice(0, 4 - 64)));
  expect(left).toContain(otherId + textOf(other.words));
  await core.core.stop();
});

it('makes no pages of mere noise', async () => {
  const device = new Device();
  const below = numbersOf(0);
  for (const [name, bytes] of copyOf(closed)) {
    // The first 4096 bytes of each file stay, so the noise replaces the content but not the pool's
    // heads.
    for (let at = 4096; at < bytes.length; at++) bytes[at] = below(256);
    device.files.set(name, bytes);
  }
  const core = new TestCore(device);
  onTestFinished(() => core.core.stop());
  expect(await core.init('/data')).toBe(CoreStart.Damaged);
  expect(await core.core.carryOver(folder)).toBe(CoreStart.Ready);
  expect(core.core.store!.column('SELECT id FROM views')).toEqual([]);
});
