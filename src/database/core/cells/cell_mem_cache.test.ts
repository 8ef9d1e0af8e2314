/*
 * Checks with an in-memory database that a remembered cell is read anew once numbers are written
 * differently.
 */
import { afterEach, expect, test } from 'vitest';
import { send } from '~/bridge/dispatch.ts';
import { setLocale } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { answerOf, DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { ifRead } from './cell_data.ts';

afterEach(() => setLocale('en'));

test('a cell that was read in one language is read again in another: its signs mean something else there', async () => {
  const { grid } = await DatabaseInMemory.start();
  const { viewId } = grid;
  const field = answerOf(await send('CreateField', { viewId, fieldType: FieldType.Number }));
  const cell = { rowId: grid.state.rows[0]!.rowId, fieldId: field.id };
  const shown = () => ifRead(grid.cells.get(cell))?.value;
  // Without a listener `save` wouldn't read the cell back, and `shown` would stay undefined.
  const leave = grid.cells.subscribe(cell, () => {});
  await grid.cells.save(cell, '1250.5');
  await expect.poll(shown).toBe('1250.5');
  leave();

  await setLocale('de-DE');
  // The core has to know before the cell is subscribed to again: a reading that still brought
  // "1250.5" would be marked as German and not be repeated.
  await send('SetAppearanceSetting', { locale: { languageCode: 'de', countryCode: 'DE' } });
  grid.cells.subscribe(cell, () => {});
  await expect.poll(shown).toBe('1250,5');
});
