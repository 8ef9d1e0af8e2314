import { withoutBlanks } from '~/platform/clipboard.ts';
import { FieldType } from '~proto/field_pb.ts';

/** A cell of these types has room for one line. Several can only be meant for several cells. */
const typesOfOneLine: readonly FieldType[] = [
  FieldType.Number,
  FieldType.DateTime,
  FieldType.SingleSelect,
  FieldType.URL,
];

/**
 * Whether somebody who pastes into a cell of this type has copied several cells, from a spreadsheet or a page, rather than
 * words or lines.
 */
export function holdsCells(clipboard: DataTransfer, into: FieldType): boolean {
  const text = clipboard.getData('text/plain');
  const html = clipboard.getData('text/html');
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const style of body.querySelectorAll('style')) style.remove();
  const tables = [...body.querySelectorAll('table')];
  // Few lines around them, such as a heading, come along. Tables in each other lay out a text.
  const isTable =
    lettersIn(tables) * 2 > lettersIn([body]) && tables.every((table) => !table.querySelector('table'));
  // A choice is no text that a copied one could be a part of.
  if (isTable) return into === FieldType.SingleSelect || body.querySelectorAll('td, th').length > 1;
  if (typesOfOneLine.includes(into) && /\S\s*\n\s*\S/.test(text)) return true;
  return !html && /[^\s][^\S\n]*\t|\t[^\S\n]*[^\s]/.test(text);
}

const lettersIn = (elements: readonly Element[]): number =>
  elements.reduce((sum, { textContent }) => sum + withoutBlanks(textContent ?? '').length, 0);
