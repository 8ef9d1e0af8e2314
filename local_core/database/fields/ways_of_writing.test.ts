/*
 * Checks that dates, numbers and ticks are read and shown according to the app's language and the
 * device's languages. Each test opens its own table, sets both with `speak`, types into cells and
 * turns fields into other types with `become`, then compares what the cells show. The stubbed
 * `navigator` is global, so it is put back after each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { FieldType as Type } from '~proto/field_pb.ts';
import { NumberFormatPB } from '~proto/type_option_pb.ts';
import { TestTable } from '../testing/test_table.ts';

const viewId = 'grid';
let table: TestTable;

beforeEach(async () => {
  table = await TestTable.open();
});
afterEach(() => {
  vi.unstubAllGlobals();
});

/** An app in this language on a device that speaks these. */
async function speak(language: string, ...device: string[]): Promise<void> {
  vi.stubGlobal('navigator', { languages: device });
  // "de-DE" gives "de" and "DE", while "en" leaves the country empty.
  const [languageCode, countryCode = ''] = language.split('-');
  await table.core.send('SetAppearanceSetting', { locale: { languageCode, countryCode } });
}

const become = (field: string, fieldType: Type) =>
  table.core.send('UpdateFieldType', { viewId, fieldId: table.id(field), fieldType });

// Each case writes the same day and the same number, 1250. The first two differ only in the
// device: with the app in "en", April 5 is typed as 4/5/2027 for en-US and as 5/4/2027 for en-GB.
it.each<[string, string, { day: string; shown: string; number: string; euros: string; yes: string }]>([
  ['en', 'en-US', { day: '4/5/2027', shown: 'Apr 5, 2027', number: '1,250', euros: '€1,250', yes: 'Yes' }],
  ['en', 'en-GB', { day: '5/4/2027', shown: '5 Apr 2027', number: '1,250', euros: '€1,250', yes: 'Yes' }],
  ['de-DE', 'de', { day: '5.4.2027', shown: '5. Apr. 2027', number: '1.250', euros: '€1.250', yes: 'Ja' }],
  [
    'fr-FR',
    'fr',
    { day: '5/4/2027', shown: '5 avr. 2027', number: '1.250', euros: '€1\u202f250', yes: 'oui' },
  ],
  ['ar-SA', 'ar', { day: '٥/٤/٢٠٢٧', shown: '5 أبريل 2027', number: '١٬٢٥٠', euros: '€1,250', yes: 'نعم' }],
  ['ja-JP', 'ja', { day: '2027/4/5', shown: '2027年4月5日', number: '1,250', euros: '€1,250', yes: 'はい' }],
])(
  'days, numbers and ticks mean in %s on a device in %s what they mean there',
  async (language, device, words) => {
    await speak(language, device);
    const { day, shown, number, euros, yes } = words;
    await table.addField('Price', Type.Number);
    const typeOptionData = writeTypeOption(Type.Number, { format: NumberFormatPB.EUR });
    await table.core.send('UpdateFieldTypeOption', { viewId, fieldId: table.id('Price'), typeOptionData });
    // These go into text fields first and are converted later, while Date and Price get the same
    // words typed directly. Both ways have to find the same day and number.
    const texts = [day, number, yes];
    for (const [index, field] of ['Day', 'Sum', 'Done?'].entries()) {
      await table.addField(field, Type.RichText);
      await table.type('A', field, texts[index]!);
    }
    await table.type('A', 'Date', day);
    await table.type('A', 'Price', number);
    await become('Day', Type.DateTime);
    await become('Sum', Type.Number);
    await become('Done?', Type.Checkbox);
    const row = () =>
      Promise.all(['Date', 'Price', 'Day', 'Sum', 'Done?'].map((field) => table.shown('A', field)));
    // Sum has the plain format, which writes no thousands signs. The French "1.250" is still 1250:
    // the point isn't that locale's decimal sign and has three digits behind it.
    expect(await row()).toEqual([shown, euros, shown, '1250', 'Yes']);

    // Who speaks another language finds the same.
    await speak('en', 'en-US');
    // The same cells now show their dates in US English, so what is stored can't depend on the
    // language it was typed in.
    table.core = await table.core.reopen();
    expect(await row()).toEqual(['Apr 5, 2027', '€1,250', 'Apr 5, 2027', '1250', 'Yes']);
  },
);

it('what leaves its cell as a text names the month, has the signs of its language and says "Ja"', async () => {
  await speak('de-DE', 'de');
  await table.type('A', 'Date', '5.4.2027 → 7.4.2027');
  await table.addField('Sum', Type.Number);
  // The comma is read as the decimal sign, which gives the content "1250.5"; leaving the cell, it
  // is written with the comma again.
  await table.type('A', 'Sum', '1250,5');
  await table.addField('Done?', Type.Checkbox);
  await table.type('A', 'Done?', 'Yes');
  for (const field of ['Date', 'Sum', 'Done?']) await become(field, Type.RichText);
  const texts = ['Date', 'Sum', 'Done?'].map((field) => table.shown('A', field));
  expect(await Promise.all(texts)).toEqual(['5. Apr. 2027 → 7. Apr. 2027', '1250,5', 'Ja']);
});

it('texts that become dates or numbers together are read in the way of those that leave no doubt', async () => {
  await speak('en', 'en-US');
  // Alone, "3/4/2027" would be March 4 and "1.250" one and a quarter here. "13/4/2027" can only
  // have the day first, and in "1.250,50" the comma begins the decimals, so the point separates
  // thousands; their neighbours follow them.
  const columns = { Day: ['13/4/2027', '3/4/2027', '5/12/2027'], Sum: ['1.250', '1.250,50', '2.000'] };
  for (const [field, texts] of Object.entries(columns)) {
    await table.addField(field, Type.RichText);
    for (const [index, text] of texts.entries()) await table.type('ABC'[index]!, field, text);
  }
  // The columns are filled completely before this, as a cell is read in the light of the others.
  await become('Day', Type.DateTime);
  await become('Sum', Type.Number);
  const shown = (field: string) => Promise.all([...'ABC'].map((row) => table.shown(row, field)));
  expect(await shown('Day')).toEqual(['Apr 13, 2027', 'Apr 3, 2027', 'Dec 5, 2027']);
  expect(await shown('Sum')).toEqual(['1250', '1250.50', '2000']);
});
