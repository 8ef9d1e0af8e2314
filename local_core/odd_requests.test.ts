/*
 * Sends 300 random requests in each of ten runs to a new core and expects every one to be answered
 * or refused with a `CoreFailure`. `fill` makes a small workspace and gathers its ids, from which
 * `anyMessage` and `anyMember` build payloads by walking the schemas. All choices come from one
 * stream of numbers through `pick`. At the end of a run the trash is restored and the cells of the
 * three database views are read.
 */
import { type DescField, type DescMessage, ScalarType } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { type CoreEvent, coreEvents } from '~/bridge/protocol/events.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { CoreFailure } from './testing/core_client.ts';
import { TestCore } from './testing/test_core.ts';

type Pick = <Item>(items: readonly Item[]) => Item;
/** The ids that there are, by the word with which the members of requests name them. */
type Ids = Record<'row' | 'field' | 'group' | 'option' | 'text' | 'view', string[]>;

/**
 * The long number is beyond 64 bits, and the last text is half a surrogate pair, which UTF-8 can't
 * express.
 */
const oddTexts = [
  '',
  'nothing',
  '-1',
  '99999999999999999999',
  'Yes',
  '25:61',
  '{}',
  '[{"delete":9}]',
  '\ud800',
];
const oddNumbers = [0, 1, 2, 7, 2 ** 31 - 1];
const oddBigNumbers = [0n, 1_800_000_000n, 8_640_000_000_000n, -(2n ** 62n)];
const oddBytes = [new Uint8Array(), new Uint8Array([8, 1]), new Uint8Array([255])];

/** Any message of that kind, mostly about things that exist: others are refused before they can do harm. */
const anyMessage = (schema: DescMessage, ids: Ids, pick: Pick): object =>
  Object.fromEntries(schema.fields.map((field) => [field.localName, anyMember(field, ids, pick)]));

function anyMember(field: DescField, ids: Ids, pick: Pick): unknown {
  // A third of the members stay undefined. This also ends messages that hold their own kind, as
  // each level goes on in only two of three cases.
  if (pick([true, false, false])) return undefined;
  // The first word of `ids` that the name contains wins: `parentViewId` gets ids of views.
  const known = Object.entries(ids).find(([word]) => field.localName.toLowerCase().includes(word))?.[1];
  const anyValue = () => {
    if (field.message) return anyMessage(field.message, ids, pick);
    if (field.enum) return pick([...field.enum.values.map(({ number }) => number), 99]);
    switch (field.scalar) {
      case ScalarType.STRING:
        // The odd text counts as one item beside the ids. With the four views of `fill`, it is
        // taken one time in five.
        return pick([...(known ?? ids.view), pick(oddTexts)]);
      case ScalarType.BYTES:
        return pick(oddBytes);
      case ScalarType.BOOL:
        return pick([true, false]);
      case ScalarType.INT64:
        return pick(oddBigNumbers);
      default:
        return pick(oddNumbers);
    }
  };
  // Views hold views, and the message has to end.
  if (field.fieldKind === 'list') return field.message ? [anyValue()] : [anyValue(), anyValue()];
  if (field.fieldKind === 'map') return { [pick(ids.field)]: anyValue() };
  return anyValue();
}

/** A page, and one table as a grid, a board and a calendar, with fields of all types. */
async function fill(core: TestCore): Promise<Ids> {
  const { id: parentViewId, views } = await core.send('ReadCurrentWorkspace');
  const page = views[0]!.id;
  const { id: viewId } = await core.send('CreateView', { parentViewId, layout: ViewLayoutPB.Grid });
  const meta = { database_id: (await core.send('GetDatabaseId', { value: viewId })).value };
  const view = [page, viewId];
  for (const layout of [ViewLayoutPB.Board, ViewLayoutPB.Calendar]) {
    // Naming the same database makes these further views of it. The order of `view` matters: the
    // board is at index 2, and only the page at 0 has no database.
    view.push((await core.send('CreateView', { parentViewId: page, layout, meta })).id);
  }
  for (const fieldType of Object.values(FieldType)) {
    // A numeric enum also lists its names among its values, so only the numbers are field types.
    if (typeof fieldType === 'number') await core.send('CreateField', { viewId, fieldType });
  }
  const { rows, fields } = await core.send('GetDatabase', { value: viewId });
  const group = (await core.send('GetGroups', { value: view[2]! })).items.map(({ groupId }) => groupId);
  const text = Object.keys((await core.send('OpenDocument', { documentId: page })).meta!.textMap);
  return {
    row: rows.map(({ id }) => id),
    field: fields.map(({ fieldId }) => fieldId),
    group,
    option: group,
    text,
    view,
  };
}

/** These end what the others need. */
const endings = /^(SignOut|SignUp|ResetWorkspace|PermanentlyDelete.*)$/;
const events = (Object.keys(coreEvents) as CoreEvent[]).filter((event) => !endings.test(event));

test('whatever is asked gets an answer, and everything can still be read', async () => {
  await fc.assert(
    fc.asyncProperty(fc.infiniteStream(fc.nat(2 ** 20)), async (choices) => {
      // The remainder keeps the index in range, but an empty list would give undefined.
      const pick: Pick = (items) => items[choices.next().value! % items.length]!;
      const core = await TestCore.withGuest();
      const ids = await fill(core);
      core.takeNotifications();
      for (let i = 0; i < 300; i++) {
        const event = pick(events);
        const { payload } = coreEvents[event] as { payload: DescMessage | null };
        const request = payload ? anyMessage(payload, ids, pick) : undefined;
        try {
          await (core.send as (event: CoreEvent, request?: object) => Promise<unknown>)(event, request);
        } catch (failure) {
          // Any other error is a fault of the core.
          if (!(failure instanceof CoreFailure)) throw failure;
          // A refused request must not have announced any change. The list is emptied after `fill`
          // and after each request, so whatever stands here comes from this one.
          expect(core.notifications).toEqual([]);
        }
        core.takeNotifications();
      }
      await core.send('RecoverAllTrashItems');
      await core.send('ReadCurrentWorkspace');
      // The first id is the page, which is no database. Nothing catches a failure here, so one
      // unreadable cell fails the run.
      for (const value of ids.view.slice(1)) {
        const { rows, fields } = await core.send('GetDatabase', { value });
        for (const { id: rowId } of rows) {
          for (const { fieldId } of fields) await core.send('GetCell', { viewId: value, rowId, fieldId });
        }
      }
      await core.core.stop();
    }),
    { numRuns: 10 },
  );
});
