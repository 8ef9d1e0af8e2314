/*
 * Holds the steps that chapters about tables share, and the words they fill in. A chapter opens a
 * new table first, then presses cells or adds fields to it. A field takes two calls in a fixed
 * order: `beginField` leaves its settings open, and `endField` names it and waits for its column.
 * In between, a chapter can set or look at what belongs to the type.
 */
import type { Locator } from 'playwright-core';
import type { Visit } from './visit.ts';

/** What somebody keeps in their tables. */
export const contentsFor = (visit: Visit) => ({
  rows: [
    visit.write(
      'Pendant lamps for the long table in the dining room',
      'مصابيح معلقة للطاولة الطويلة في غرفة الطعام',
    ),
    visit.write('Bread', 'خبز'),
    visit.write('Replace the cracked window on the stairs', 'استبدال النافذة المكسورة على الدرج'),
  ],
  remarks: visit.write('Remarks of the neighbours', 'ملاحظات الجيران'),
  remark: visit.write(
    'Ask Mrs. Albrecht whether she still has the old ones in her cellar',
    'اسأل السيدة ليلى إن كانت المصابيح القديمة لا تزال في القبو',
  ),
  costs: visit.write('Costs', 'التكاليف'),
  shop: visit.write('Shop', 'المتجر'),
  rooms: visit.write('Rooms', 'الغرف'),
  options: [
    visit.write('Living room', 'غرفة المعيشة'),
    visit.write('Kitchen', 'المطبخ'),
    visit.write('Waiting for an answer from the landlord', 'في انتظار رد من صاحب البيت'),
  ],
  tasks: [
    visit.write('Measure the ceiling', 'قياس السقف'),
    visit.write('Compare the prices of the three shops in town', 'مقارنة أسعار المتاجر الثلاثة في المدينة'),
    visit.write('Order', 'الطلب'),
  ],
});

/**
 * Returns once the table is drawn, so that callers can press cells right away.
 */
export async function openNewGrid(visit: Visit): Promise<void> {
  const { page, words } = visit;
  await visit.start();
  await visit.press(words.pageTree.addInside);
  await visit.press(words.grid.menuName);
  await page.getByRole('grid').waitFor();
}

/**
 * Finds the head of a column, counted from 1. The locator is looked up on each use, so it can be
 * made before the column exists.
 */
export const fieldAt = ({ page }: Visit, column: number): Locator =>
  page.locator(`th[aria-colindex="${column}"]`);

/** Presses a cell. Rows and columns count from 1; only those in sight are drawn. */
export async function pressCell(visit: Visit, row: number, column: number): Promise<void> {
  // The row with the heads has index 1, so row 1 of the contents has `aria-rowindex` 2:
  // `pressCell(visit, 1, 4)` presses the cell at 2 and 4. Scrolling to the head first gets the
  // column drawn, without which there would be no cell to press.
  await visit.scrollTo(fieldAt(visit, column));
  await visit.press(visit.page.locator(`tr[aria-rowindex="${row + 1}"] > td[aria-colindex="${column}"]`));
}

/** Opens what a new field of that type can be given, once `look` has seen the types. */
export async function beginField(
  visit: Visit,
  type: string,
  look?: (types: string) => Promise<void>,
): Promise<void> {
  const { page, words } = visit;
  const { newProperty, textFieldName } = words.grid.field;
  await visit.press(newProperty);
  // With room, the types are behind a button that bears the present type, which is text for a new
  // field. Without room, they are offered straight away.
  if (visit.hasRoom) await visit.press(visit.button(textFieldName, page.getByRole('dialog')));
  await look?.('types of field');
  await visit.press(visit.hasRoom ? page.getByRole('radio', { name: type, exact: true }) : type);
}

/** Names the new field and puts it into the table. */
export async function endField(visit: Visit, name: string): Promise<void> {
  const { page, words } = visit;
  await page.getByRole('textbox', { name: words.grid.field.name, exact: true }).fill(name);
  if (visit.hasRoom) await visit.close();
  else await visit.press(words.button.save);
  // The head appears only when the field is in the table. Pressing a cell of the new column before
  // that could find nothing.
  await page.getByRole('columnheader', { name, exact: true }).waitFor();
}
