import type { Node } from '~/editor/core/node.ts';
import { addressFromOutside } from '~/editor/formats/address.ts';
import {
  attributeIn,
  isForScreenReaders,
  isListSign,
  isRemark,
  type Looks,
  plainLooks,
  stylesOf,
} from '~/editor/formats/html/element_looks.ts';
import { isFormula, texIn } from '~/editor/formats/html/formula.ts';
import { markLists } from '~/editor/formats/html/mailed_lists.ts';
import {
  bodyOf,
  type Element,
  type HtmlChild,
  isElement,
  nodesWithin,
  parseHtml,
  textIn,
} from '~/editor/formats/html/parse_html.ts';
import { partLines } from '~/editor/formats/html/part_lines.ts';
import { keepRaisedDigits } from '~/editor/formats/html/raised_digits.ts';
import { ownWordsIn } from '~/editor/formats/html/read_clipboard_html.ts';
import { blocksIn, captionsOf, wordsIn } from '~/editor/formats/html/read_html.ts';
import { signsOf, writeSymbols } from '~/editor/formats/html/symbol_fonts.ts';
import { tableRows } from '~/editor/formats/html/table_rows.ts';
import { cellsInText } from '~/editor/formats/tabbed_text.ts';
import { cellInQuotes } from '~/platform/copied_cell.ts';
import { FieldType } from '~proto/field_pb.ts';
import { correctedWords } from './corrected_words.ts';
import { asNote, isNoteSign, notesInWords, withNotes } from './notes_in_words.ts';

/** The texts of cells, row by row. */
export type CellTexts = readonly (readonly string[])[];

/**
 * What the clipboard has for the cells of a table, whose columns are of these types: the cells of its own table, or else the
 * lines of its text, parted by tabs.
 */
export const pastedTexts = (copied: Copied, types: readonly FieldType[] = []): CellTexts =>
  withNotes(textsOf(copied, types), types);

type Copied = { readonly text: string; readonly html: string };

function textsOf({ text, html }: Copied, types: readonly FieldType[]): CellTexts {
  const page = parseHtml(html);
  const body = page.isWhole ? bodyOf(page) : undefined;
  if (body) {
    markLists(body);
    partLines(body, text);
  }
  // The plain text of a page says 106 for 10⁶, and 34 for ¾.
  const nodes = body ? [...nodesWithin(body)] : [];
  const corrected = body ? correctedWords(body) : [];
  const notes = body ? notesInWords(body) : [];
  // Of tables in each other it tells which cells stand side by side.
  const isInText =
    !(corrected.length > 0 || notes.length > 0 || nodes.some(isWrittenOtherwise)) ||
    nodes.some(({ nodeName }) => nodeName === 'table');
  for (const struck of corrected) putText(struck, '');
  for (const [element, words] of notes) putText(element, words);
  if (body) writeSigns(body);
  const cells = body && cellsOfTables(body, types);
  if (!cells) {
    const address = body && addressFor(types[0], body);
    if (address) return [[address]];
    // Some write a single cell without a table.
    const alone = body && cellInQuotes(text, textIn(body));
    if (alone !== undefined) return [[alone]];
    const own = body && ownWordsIn(body);
    return cellsInText(own ?? (isInText ? text : textsIn(blocksIn(page, text)).join('\n')));
  }
  const isOne = cells.length === 1 && cells[0]!.length === 1;
  const plain = text.replace(/\r\n?/g, '\n').replace(/\n$/, '');
  // There the text is whole, with every blank, unless the other program has put it in quotation marks.
  return isOne && inWords(plain) === inWords(cells[0]![0]!) ? [[plain]] : cells;
}

const inWords = (text: string) => text.split(/\s+/).filter(Boolean).join(' ');

const textsIn = (blocks: readonly Node[]): string[] =>
  blocks.flatMap(({ delta, children }) => [...(delta ? [delta.toPlainText()] : []), ...textsIn(children)]);

const isWrittenOtherwise = (node: HtmlChild): boolean =>
  isElement(node) &&
  (/^su[bp]$/.test(node.tagName) ||
    isFormula(node) ||
    signsOf(node) !== undefined ||
    isForScreenReaders(stylesOf(node)) ||
    isRemark(node) ||
    // There a tab stands behind it, as between cells.
    isListSign(stylesOf(node)));

/**
 * The rows of a page's tables, with a row for each line around them, such as a heading. Its plain text doesn't tell which
 * cells are merged. Undefined without a table, and where one stands in another to lay it out.
 */
function cellsOfTables(body: Element, types: readonly FieldType[]): CellTexts | undefined {
  const tables = tablesIn(body);
  if (tables.length === 0 || tables.some((table) => tablesIn(table).length > 0)) return undefined;
  writeSymbols(body);
  const rows = tables.map((table) => rowsOf(table, types));
  // No page can hold this sign.
  tables.forEach((table, index) => {
    putText(table, `\0table ${index}\0`);
  });
  const parts = linesOf(body).split(/\0table (\d+)\0/);
  return parts.flatMap((part, at) => (at % 2 === 1 ? rows[Number(part)]! : rowsOfLines(part)));
}

const tablesIn = (element: Element): Element[] =>
  [...nodesWithin(element)].filter(isElement).filter(({ tagName }) => tagName === 'table');

const rowsOf = (table: Element, types: readonly FieldType[]): CellTexts => [
  ...captionsOf(table, plainLooks).flatMap((caption) => rowsOfLines(linesOf(caption))),
  ...tableRows(table, plainLooks).map((cells) =>
    cells.map((cell, column) =>
      cell ? (addressFor(types[column], cell.element) ?? linesOf(cell.element, cell.looks)) : '',
    ),
  ),
];

const rowsOfLines = (text: string): CellTexts =>
  text.trim()
    ? text
        .trim()
        .split('\n')
        .map((line) => [line])
    : [];

function putText(element: Element, value: string): void {
  const { childNodes } = element.parentNode!;
  const place = childNodes.indexOf(element);
  if (place >= 0) childNodes[place] = { nodeName: '#text', value, parentNode: element.parentNode };
}

/** Formulas, raised digits and the signs of notes, as a cell can hold them. */
function writeSigns(body: Element): void {
  keepRaisedDigits(body);
  for (const node of [...nodesWithin(body)]) {
    if (isElement(node) && isFormula(node)) putText(node, texIn(node));
    if (isElement(node) && isNoteSign(node)) putText(node, asNote(textIn(node)));
  }
}

/** Where words that are a link lead, for a column of such addresses. */
function addressFor(type: FieldType | undefined, element: Element): string | null {
  if (type !== FieldType.URL) return null;
  const link = [...nodesWithin(element)].filter(isElement).find(({ tagName }) => tagName === 'a');
  const isAll = link && linesOf(link) === linesOf(element);
  return isAll ? addressFromOutside(attributeIn(link, 'href') ?? '') : null;
}

/** The words as a document has them, but without its blanks at the edges of lines. */
const linesOf = (element: Element, looks?: Looks): string =>
  wordsIn(element, looks)
    .replace(/[^\S\n]+/g, ' ')
    .replace(/ ?\n ?/g, '\n')
    .trim();
