/*
 * Starts a core on a saved store of the first version, which thus has to take every later step,
 * and compares the outcome with what is known of that store. One test looks only at the schema,
 * the other reads the contents back through the core's own calls. Ids are not written down here:
 * each call takes them from the answer to an earlier one, so the order of the calls matters.
 */
import { readFileSync } from 'node:fs';
import { brotliDecompressSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { FieldType } from '~proto/field_pb.ts';
import { TestCore } from '../testing/test_core.ts';

/** What the app stored before there was a second step. Every table has something in it. */
const firstStore = new Uint8Array(
  brotliDecompressSync(readFileSync(new URL('./testing/first_store.sqlite.br', import.meta.url))),
);

/**
 * Sorted by name because the order in which tables were made may differ between the two stores.
 * The SQL text is compared too, so even a column declared differently makes the test fail.
 */
const tables = ({ core }: TestCore) =>
  core.store!.rows('SELECT type, name, sql FROM sqlite_schema ORDER BY name');

it('gives a store of the first version the same tables as a new one', async () => {
  expect(tables(await TestCore.start(firstStore))).toEqual(tables(await TestCore.start()));
});

it('keeps all that is in a store of the first version', async () => {
  const core = await TestCore.start(firstStore);
  expect(await core.send('GetUserProfile')).toMatchObject({ name: 'Me', email: 'guest@nuvex.io' });
  expect(await core.send('GetAppearanceSetting')).toMatchObject({ locale: { languageCode: 'en' } });
  expect((await core.send('GetAllReminders')).items).toMatchObject([{ title: 'Water the plants' }]);

  const { views } = await core.send('ReadCurrentWorkspace');
  const [, plans] = views;
  expect(plans).toMatchObject({ name: 'Plans', childViews: [{ name: 'Packing' }] });
  expect((await core.send('ReadFavorites')).items).toMatchObject([{ name: 'Plans' }]);
  expect((await core.send('ReadRecentViews')).items).toMatchObject([{ name: 'Plans' }]);
  expect((await core.send('GetCurrentWorkspaceSetting')).latestView).toMatchObject({ name: 'Plans' });
  expect((await core.send('ListTrashItems')).items).toMatchObject([{ name: 'Thrown away' }]);

  // Text is stored in two ways: one block has its delta in its own data, the other refers by
  // `externalId` to an entry of the text map. Both have to survive.
  const { blocks, meta } = await core.send('OpenDocument', { documentId: plans!.id });
  expect(blocks.new!.data).toBe('{"delta":[{"insert":"To the sea"}]}');
  expect(meta!.textMap[blocks.old!.externalId!]).toBe('[{"insert":"Without a delta of its own"}]');

  // The step leaves `first_words` null for a view of layout 0, so getting the text here shows that
  // it has been read from the document since.
  const unnamed = await core.send('UpdateView', { viewId: plans!.id, name: '' });
  expect(unnamed.firstWords).toBe('To the sea');

  const viewId = plans!.childViews[0]!.id;
  const { rows } = await core.send('GetDatabase', { value: viewId });
  const { items: fields } = await core.send('GetFields', { viewId });
  expect(fields.map(({ name }) => name)).toEqual(['Name', 'Status', 'Date', 'Pieces']);
  // The groups together hold the single row once: it is neither lost nor listed under two groups.
  expect((await core.send('GetGroups', { value: viewId })).items.flatMap((group) => group.rows)).toHaveLength(
    1,
  );
  // Takes the position of a field in `fields`, not its id, and reads that cell of the first row.
  const cell = async (field: number) => {
    const { data } = await core.send('GetCell', { viewId, rowId: rows[0]!.id, fieldId: fields[field]!.id });
    return new TextDecoder().decode(data);
  };
  // What a cell held as a text comes back with its field's former type.
  await core.send('UpdateFieldType', { viewId, fieldId: fields[3]!.id, fieldType: FieldType.RichText });
  expect([await cell(0), await cell(3)]).toEqual(['Towels', '4 or 5']);
});
