/*
 * Tests whether a person can read, change or detect what another person has in the same store.
 * `moveIn` signs up Ann and then Ben with the same kinds of things, and the bytes of that store
 * become `home`, from which each test starts its own core. For each event with a payload,
 * `textsIn` finds the places for an id, `requestFor` fills in a request with one of Ann's ids
 * there, and `ask` sends it and searches the answer for signs of her. Last, her stored records are
 * compared with those from before.
 */
import { create, type DescField, type DescMessage, ScalarType, toBinary } from '@bufbuild/protobuf';
import { beforeAll, expect, it } from 'vitest';
import { type CoreEvent, coreEvents } from '~/bridge/protocol/events.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { newId } from './engine/ids.ts';
import { CoreFailure } from './testing/core_client.ts';
import { TestCore } from './testing/test_core.ts';

/** Things of all kinds that one person has, by the word with which the members of requests name them. */
type Things = Readonly<Record<string, string>>;

/** Makes a person, who is signed in then, and writes their name into all that they make. */
async function moveIn(core: TestCore, name: string): Promise<Things> {
  // Only the name differs between the two people, so a text that holds it shows whose it is.
  const profile = await core.send('SignUp', { email: 'a@nuvex.io', name, password: 'secret' });
  await core.send('UpdateUserProfile', { id: profile.id, openaiKey: `${name} key` });
  const { id: workspace, views } = await core.send('ReadCurrentWorkspace');
  const page = views[0]!.id;
  const make = (parentViewId: string, layout: ViewLayoutPB, meta = {}) =>
    core.send('CreateView', { parentViewId, name, layout, meta });
  const { id: document } = await make(page, ViewLayoutPB.Document);
  const { pageId } = await core.send('OpenDocument', { documentId: document });
  const block = { id: 'block', ty: 'paragraph', data: JSON.stringify({ delta: [{ insert: name }] }) };
  const action = { payload: { block: { ...block, parentId: pageId }, parentId: pageId } };
  await core.send('ApplyAction', { documentId: document, actions: [action] });
  const { id: view } = await make(workspace, ViewLayoutPB.Board);
  const { value: database } = await core.send('GetDatabaseId', { value: view });
  // A second view of the same database, so that requests about linked views have a target too.
  const { id: linked } = await make(workspace, ViewLayoutPB.Grid, { database_id: database });
  const { id: row, documentId: rowPage } = await core.send('CreateRow', { viewId: view });
  await core.send('CreateOrphanView', { viewId: rowPage, name });
  const { fields } = await core.send('GetDatabase', { value: view });
  const field = fields[0]!.fieldId;
  await core.send('UpdateCell', { viewId: view, rowId: row, fieldId: field, cellChangeset: name });
  const group = (await core.send('GetGroups', { value: view })).items[0]!.groupId;
  const { id: trashed } = await make(workspace, ViewLayoutPB.Document);
  await core.send('DeleteView', { items: [trashed] });
  const further = (await core.send('CreateWorkspace', { name })).id;
  const { id: inFurther } = await make(further, ViewLayoutPB.Document);
  await core.send('ToggleFavorite', { items: [document] });
  await core.send('UpdateRecentViews', { viewIds: [document], addInRecent: true });
  const reminder = newId();
  await core.send('CreateReminder', { id: reminder, objectId: document, title: name });
  // The keys are matched against lower-cased member names in `requestFor`. Those with a capital,
  // `rowPage` and `inFurther`, never match, so their ids are sent only at `place`.
  return {
    ...{ workspace, document, view, database, linked, row, rowPage, field, group, trashed, further },
    ...{ inFurther, reminder },
  };
}

/** All that is stored for good and belongs to people, a line for each record. */
function stored(core: TestCore): string[] {
  const store = core.core.store!;
  return store.tables
    .filter((table) => !/^(sqlite_.*|session|settings|steps)$/.test(table))
    .flatMap((table) => store.rows(`SELECT * FROM "${table}"`).map((row) => table + textOf(row)));
}

/**
 * JSON has no form for a bigint and would throw. Bytes become their numbers with commas, which is
 * enough to notice a changed record.
 */
const textOf = (row: object) =>
  JSON.stringify(row, (_, value) =>
    value instanceof Uint8Array || typeof value === 'bigint' ? String(value) : value,
  );

/** The places in a message where a text stands, each as the names that lead there. */
function* textsIn(message: DescMessage, path: readonly DescField[] = []): Generator<readonly DescField[]> {
  // A field that is already on the path is skipped, so each path has an end. One path for
  // `ApplyAction` is `actions`, `payload`, `block`, `parentId`.
  for (const field of message.fields) {
    // Views hold views.
    if (path.includes(field)) continue;
    if (field.message) yield* textsIn(field.message, [...path, field]);
    else if (field.scalar === ScalarType.STRING || field.fieldKind === 'map') yield [...path, field];
  }
}

interface Wish {
  /** What the request is about, but for the one id that stands at `place`. */
  things: Things;
  /**
   * Each level of `requestFor` takes the first field off and hands on the rest. Members beside the
   * path get an empty place, so `id` is put in one spot only.
   */
  place: readonly DescField[];
  id: string;
  /** Of the members that may be absent, the only one that is there; all of them without it. */
  only?: DescField | undefined;
}

function requestFor(schema: DescMessage, wish: Wish): object {
  const { things, place, id, only } = wish;
  const [next, ...rest] = place;
  const memberOf = (field: DescField): unknown => {
    const isHere = field === next;
    if (field.message) return requestFor(field.message, { ...wish, place: isHere ? rest : [] });
    if (field.enum) return isOptional(field) ? 1 : 0;
    if (field.scalar === ScalarType.BOOL) return true;
    if (field.scalar === ScalarType.INT64) return 1n;
    if (field.scalar === ScalarType.BYTES) return undefined;
    if (field.scalar !== ScalarType.STRING && field.fieldKind !== 'map') return 1;
    // The first key that the name contains decides, and a text that matches none gets the id of
    // the view.
    const word = Object.keys(things).find((word) => field.localName.toLowerCase().includes(word));
    return isHere ? id : things[word ?? 'view'];
  };
  // With `only`, other optional members are dropped, in nested messages too, unless they lie on
  // the path. A member of the message's own type is also left out unless the path leads through
  // it, or the request would never end.
  const members = schema.fields
    .filter((field) => field === next || field === only || !(only && isOptional(field)))
    .filter((field) => field === next || field.message !== schema)
    .map((field) => {
      // A map gets its value under `database_id`, the key with which `moveIn` links a view to a
      // database. A list gets a single value.
      const value = memberOf(field);
      if (field.fieldKind === 'map') return [field.localName, { database_id: value }];
      return [field.localName, field.fieldKind === 'list' ? [value] : value];
    });
  return Object.fromEntries(members);
}

const isOptional = ({ proto }: DescField) => proto.proto3Optional;

/**
 * The store with both people in it, saved while Ben, who signed up last, is signed in.
 */
let home: Uint8Array;
let anns: Things;
let bens: Things;
/** All records that are hers. */
let hers: string[];
/** Her name, and those ids in her records that he doesn't know. */
let signsOfHer: string[];

beforeAll(async () => {
  const core = await TestCore.start();
  anns = await moveIn(core, 'Ann');
  // This has to come before Ben moves in, so that it holds no record of his.
  hers = stored(core);
  const ids = hers.join().match(/(?<=")[\w-]{12}(?=")/g)!;
  // The ids in `anns` are left out because the requests themselves contain them, and an answer may
  // repeat them.
  signsOfHer = ['Ann', ...ids.filter((id) => !Object.values(anns).includes(id))];
  bens = await moveIn(core, 'Ben');
  home = core.core.store!.bytes();
  await core.core.stop();
});

/** Asks as Ben. Gives the code of a refusal, or "success". */
async function ask(core: TestCore, event: CoreEvent, request?: object): Promise<string> {
  const schema = coreEvents[event].payload as DescMessage | null;
  const payload = schema ? toBinary(schema, create(schema, request as Record<string, unknown>)) : undefined;
  // The raw bytes are enough for the search: protobuf keeps strings as plain UTF-8, so a name or
  // id shows up wherever it stands in the answer.
  const answer = await core.sendBytes(event, payload).catch((failure) => {
    if (failure instanceof CoreFailure) return failure;
    throw failure;
  });
  if (answer instanceof CoreFailure) return ErrorCode[answer.code];
  const told = new TextDecoder().decode(answer);
  expect(signsOfHer.filter((sign) => told.includes(sign))).toEqual([]);
  return 'success';
}

/**
 * Signing in or out would change who is asking. The `^` belongs to `Sign` only, while `AnonUser`
 * may stand anywhere in the name.
 */
const all = (Object.keys(coreEvents) as CoreEvent[]).filter((event) => !/^Sign|AnonUser/.test(event));
const withPayload = all.filter((event) => coreEvents[event].payload);
const withoutPayload = all.filter((event) => !coreEvents[event].payload && !/All/.test(event));

it.each(withPayload)('%s treats what another person has as if it were nowhere', async (event) => {
  const core = await TestCore.start(home);
  const schema = coreEvents[event].payload!;
  const nowhere = Object.fromEntries(Object.keys(anns).map((word) => [word, 'nowhere']));
  const optional = schema.fields.filter(isOptional);
  for (const place of textsIn(schema)) {
    for (const id of Object.values(anns)) {
      // One of Ann's ids among things that are Ben's own. The outcome isn't compared here, but
      // `ask` still fails if the answer shows a sign of her.
      await ask(core, event, requestFor(schema, { things: bens, place, id }));
      for (const only of [undefined, ...optional]) {
        const outcome = await ask(core, event, requestFor(schema, { things: anns, place, id, only }));
        // An accepted request may have changed what is current for Ben, and this answer is
        // searched for signs of her as well.
        await ask(core, 'GetCurrentWorkspaceSetting');
        // Under an id that is nowhere, this makes a page.
        if (event === 'CreateOrphanView') continue;
        const unknown = requestFor(schema, { things: nowhere, place, id: 'nowhere', only });
        // Ann's id may be refused as not found, or else must fare just as an id that doesn't
        // exist. A success is thus allowed only where "nowhere" succeeds too; any other difference
        // would reveal that her thing exists.
        expect(['RecordNotFound', await ask(core, event, unknown)]).toContain(outcome);
      }
    }
  }
  for (const reading of withoutPayload) await ask(core, reading);
  expect(signsOfHer.filter((sign) => textOf(core.notifications).includes(sign))).toEqual([]);
  // Records are compared as whole lines, so a changed one counts as missing. New records are
  // allowed.
  const now = new Set(stored(core));
  expect(hers.filter((record) => !now.has(record))).toEqual([]);
  await core.core.stop();
});
