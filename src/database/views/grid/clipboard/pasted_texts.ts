import type { Node } from '~/editor/core/node.ts';
import { addressFromOutside } from '~/editor/formats/address.ts';
import {
  attributeIn,
  isForScreenReaders,
  isListSign,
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
  isText,
  isUnread,
  nodesWithin,
  parseHtml,
  textIn,
} from '~/editor/formats/html/parse_html.ts';
import { keepRaisedDigits } from '~/editor/formats/html/raised_digits.ts';
import { ownWordsIn } from '~/editor/formats/html/read_clipboard_html.ts';
import { blocksIn } from '~/editor/formats/html/read_html.ts';
import { signsOf, writeSymbols } from '~/editor/formats/html/symbol_fonts.ts';
import { tableRows } from '~/editor/formats/html/table_rows.ts';
import { hasWords } from '~/editor/formats/html/written_list.ts';
import { cellsInText } from '~/editor/formats/tabbed_text.ts';
import { cellInQuotes } from '~/platform/copied_cell.ts';
import { FieldType } from '~proto/field_pb.ts';

/** The texts of cells, row by row. */
export type CellTexts = readonly (readonly string[])[];

/**
 * What the clipboard has for the cells of a table, whose columns are of these types: the cells of its own table, or else the
 * lines of its text, parted by tabs.
 */
export function pastedTexts(
  { text, html }: { readonly text: string; readonly html: string },
  types: readonly FieldType[] = [],
): CellTexts {
  const page = parseHtml(html);
  const body = page.isWhole ? bodyOf(page) : undefined;
  if (body) markLists(body);
  // The plain text of a page says 106 for 10⁶, and 34 for ¾.
  const nodes = body ? [...nodesWithin(body)] : [];
  // Among several tables it tells which cells stand side by side.
  const isInText = !nodes.some(isWrittenOtherwise) || nodes.some(({ nodeName }) => nodeName === 'table');
  if (body) writeSigns(body);
  const cells = body && cellsOfTable(body, types);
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
    // There a tab stands behind it, as between cells.
    isListSign(stylesOf(node)));

/** Undefined when the page is more than a table, or another thing, and its plain text tells the cells as well. */
function cellsOfTable(body: Element, types: readonly FieldType[]): CellTexts | undefined {
  const [table, ...others] = [...nodesWithin(body)]
    .filter(isElement)
    .filter(({ tagName }) => tagName === 'table');
  if (!table || others.length > 0) return undefined;
  writeSymbols(body);
  const cells = tableRows(table, plainLooks).map((cells) =>
    cells.map((cell, column) =>
      cell ? (addressFor(types[column], cell.element) ?? linesOf(cell.element)) : '',
    ),
  );
  const [above, below] = linesBeside(body, table);
  if (above.length + below.length === 0) return cells;
  // There a cell of several lines would make rows of them.
  return cells.flat().some((text) => text.includes('\n')) ? [...above, ...cells, ...below] : undefined;
}

/** The words above and below the table, such as its heading, each line as a row. */
function linesBeside(body: Element, table: Element): [above: CellTexts, below: CellTexts] {
  const sign = '\ufffc';
  const { childNodes } = table.parentNode!;
  childNodes[childNodes.indexOf(table)] = { nodeName: '#text', value: sign, parentNode: table.parentNode };
  const [above = '', below = ''] = linesOf(body).split(sign);
  const rowsOf = (text: string) =>
    text.trim()
      ? text
          .trim()
          .split('\n')
          .map((line) => [line])
      : [];
  return [rowsOf(above), rowsOf(below)];
}

/** Formulas and raised digits, as a cell can hold them. */
function writeSigns(body: Element): void {
  keepRaisedDigits(body);
  for (const node of [...nodesWithin(body)]) {
    if (!isElement(node) || !isFormula(node)) continue;
    const { childNodes } = node.parentNode!;
    const place = childNodes.indexOf(node);
    if (place >= 0)
      childNodes[place] = { nodeName: '#text', value: texIn(node), parentNode: node.parentNode };
  }
}

/** Where words that are a link lead, for a column of such addresses. */
function addressFor(type: FieldType | undefined, element: Element): string | null {
  if (type !== FieldType.URL) return null;
  const link = [...nodesWithin(element)].filter(isElement).find(({ tagName }) => tagName === 'a');
  const isAll = link && linesOf(link) === linesOf(element);
  return isAll ? addressFromOutside(attributeIn(link, 'href') ?? '') : null;
}

/** Of a list a cell gets the words alone. */
function isNoWord(element: Element): boolean {
  const style = stylesOf(element);
  const isSign = isListSign(style) && !hasWords(textIn(element).trim());
  return isUnread(element) || isForScreenReaders(style) || isSign;
}

/** A cell's text as it is seen: blanks and line breaks of the source count as one blank. */
function linesOf(element: Element): string {
  let text = '';
  for (const node of nodesWithin(element, isNoWord)) {
    if (isText(node)) text += node.value.replace(/[\s\u00a0]+/g, ' ');
    else if (/^(br|div|li|p)$/.test(node.nodeName)) text += node.nodeName === 'br' ? '\n' : '\v';
  }
  // A paragraph begins a line, but not the first one, nor after another line has just begun.
  return text
    .replace(/ *([\n\v]) */g, '$1')
    .replace(/\n\v/g, '\n')
    .replace(/^\v+/, '')
    .replace(/\v+/g, '\n')
    .trim();
}
