/*
 * Makes three fields in a new table and looks at their settings, then at what can be done to
 * fields that exist. Making one always goes from beginField to endField, which gives it its name;
 * the looks and choices in between belong to the field still being made. Where there is little
 * room, settings open as screens of their own, so the walk presses other names and goes back once
 * more.
 */
import { beginField, contentsFor, endField, fieldAt, openNewGrid } from './new_grid.ts';
import type { Visit } from './visit.ts';

/** All that can be set of a table's fields, and done to them. */
export async function fields(visit: Visit): Promise<void> {
  const { page, words, hasRoom } = visit;
  const { field, selectOption } = words.grid;
  const { costs, rooms, options } = contentsFor(visit);
  await openNewGrid(visit);

  await beginField(visit, field.numberFieldName, (types) => visit.look(types));
  await visit.look('new number');
  const { numberFormat, numberFormatNumber } = field;
  await visit.press(hasRoom ? `${numberFormat}, ${numberFormatNumber}` : numberFormat);
  await visit.look('number formats');
  // The browser's own name for the currency in the language of the visit, "US Dollar" in English,
  // has to be the one that the app lists.
  const dollar = new Intl.DisplayNames(visit.language, { type: 'currency' }).of('USD')!;
  await page.getByRole('textbox', { name: words.search.label }).fill(dollar);
  await visit.look('number formats, searched');
  await visit.press(page.getByRole('radio', { name: dollar }));
  await endField(visit, costs);

  await beginField(visit, field.multiSelectFieldName);
  // With room, one press is enough and Enter leads on to the next option; otherwise every option
  // needs a press of its own.
  if (hasRoom) await visit.press(field.addSelectOption);
  for (const option of options) {
    if (!hasRoom) await visit.press(field.addOption);
    await page.locator('input:focus').fill(option);
    if (hasRoom) await page.keyboard.press('Enter');
  }
  await visit.look('new options');
  if (hasRoom) await visit.peek('option', options[0]!);
  else await visit.peek('colors', `${selectOption.colorPanelTitle}: ${options[0]}`);
  await endField(visit, rooms);

  await beginField(visit, field.createdAtFieldName);
  await visit.look('new time');
  if (hasRoom) await visit.peek('date formats', field.dateFormat);
  await endField(visit, field.createdAtFieldName);

  await visit.press(fieldAt(visit, 1));
  await visit.look('first field');
  await visit.press(field.editProperty);
  await visit.look('first field, edited');
  if (!hasRoom) await visit.goBack();
  await visit.close();

  // Column 5 is the field for rooms, the second one added behind the three that the table begins
  // with.
  await visit.press(fieldAt(visit, 5));
  await visit.look('field');
  await visit.press(field.editProperty);
  await visit.look('field, edited');
  if (!hasRoom) await visit.peek('other types of field', field.propertyType);
  await visit.scrollTo(visit.button(words.button.delete));
  await visit.peek('end of a field', words.button.delete);
  await visit.peek('place of a field', words.button.move);
}
