import { attributeIn, type Looks, looksWithin, stylesOf } from './element_looks.ts';
import { type Element, isElement, isText, nodesWithin } from './parse_html.ts';

/** A cell, with the looks around what stands in it. */
type HtmlCell = { readonly element: Element; readonly looks: Looks };

/**
 * The cells of a table row by row, each in its column: where a merged cell reaches, nothing stands. Columns that no
 * cell begins in are left out, but not those of an office's spreadsheet that are only empty.
 */
export function tableRows(table: Element, looks: Looks): (HtmlCell | null)[][] {
  const rows: (HtmlCell | null)[][] = [];
  const hidden = hiddenColumns(table, looks);
  const used = new Set<number>();
  let spare = mostReached;
  const take = (count: number) => {
    const taken = Math.min(count, spare);
    spare -= taken;
    return taken;
  };

  const readRows = (parent: Element, around: Looks) => {
    /** For each column the cell above: the last row that it reaches, and the cell itself while no row has shown it. */
    const above: { readonly last: number; readonly unseen: HtmlCell | null }[] = [];
    let at = 0;
    for (const { element, looks: inner } of partsOf(parent, around)) {
      if (/^(thead|tbody|tfoot)$/.test(element.tagName) && !inner.isHidden) readRows(element, inner);
      if (element.tagName !== 'tr') continue;
      const row: (HtmlCell | null)[] = [];
      const isHidden = inner.isHidden || isForWidths(element);
      // Merged cells reach over hidden rows, too, and those that begin there are seen below.
      const reachOn = () => {
        for (let cell = above[row.length]; cell && cell.last >= at && take(1); cell = above[row.length]) {
          const column = row.push(cell.unseen) - 1;
          if (isHidden || !cell.unseen) continue;
          used.add(column);
          above[column] = { last: cell.last, unseen: null };
        }
      };
      for (const cell of partsOf(element, inner)) {
        reachOn();
        if (cell.looks.isHidden && !hidden.has(row.length)) continue;
        const width = 1 + take(spanOf(cell.element, 'colspan') - 1);
        const last = at + spanOf(cell.element, 'rowspan') - 1;
        const begun = isHidden ? 0 : isRunOfCells(cell.element) ? width : 1;
        let isShown = false;
        for (let column = 0; column < width; column++) {
          const shown: HtmlCell | null = isShown || hidden.has(row.length) ? null : cell;
          isShown ||= shown !== null;
          if (column < begun || (shown && !isHidden)) used.add(row.length);
          above[row.length] = { last, unseen: isHidden ? shown : null };
          row.push(shown);
        }
      }
      reachOn();
      if (!isHidden) rows.push(row);
      at++;
    }
  };
  readRows(table, looks);
  return rows.map((row) => row.filter((_, column) => used.has(column) && !hidden.has(column)));
}

/** Only the list of columns says which ones a spreadsheet hides. Their cells are there, and merged ones reach over them. */
function hiddenColumns(table: Element, looks: Looks): ReadonlySet<number> {
  const hidden = new Set<number>();
  let at = 0;
  const read = (parent: Element, around: Looks) => {
    for (const { element, looks: inner } of partsOf(parent, around)) {
      if (element.tagName === 'colgroup') read(element, inner);
      if (element.tagName !== 'col') continue;
      const end = at + Math.min(spanOf(element, 'span'), mostColumns);
      for (; at < end; at++) if (inner.isHidden) hidden.add(at);
    }
  };
  read(table, looks);
  return hidden;
}

/** The widest spreadsheets have so many. */
const mostColumns = 16_384;

/** Below merged cells, a word processor adds a row without a height that only tells the columns' widths. */
const isForWidths = (row: Element): boolean =>
  attributeIn(row, 'height') === '0' &&
  [...nodesWithin(row)].every((node) => (isText(node) ? !node.value.trim() : node.nodeName === 'td'));

/** Merged cells can say that they reach over billions. In a long sheet, those that are empty do reach over many. */
const mostReached = 1_000_000;

const partsOf = (element: Element, around: Looks): HtmlCell[] =>
  element.childNodes.filter(isElement).map((part) => ({ element: part, looks: looksWithin(part, around) }));

/** An office's spreadsheet writes empty cells as one, and those that a long text runs over as a part of its own. */
const isRunOfCells = (cell: Element): boolean =>
  stylesOf(cell).get('mso-ignore')?.startsWith('colspan') ?? false;

/** A cell reaches at least over itself. */
const spanOf = (cell: Element, attribute: 'colspan' | 'rowspan' | 'span'): number =>
  Math.max(1, Number.parseInt(attributeIn(cell, attribute) ?? '', 10) || 1);
