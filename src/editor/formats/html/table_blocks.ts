import type { Node } from '~/editor/core/node.ts';
import { type CellBlocks, rowAsLine, tableOf } from '../table_cells.ts';
import { attributeIn } from './element_looks.ts';
import { type Element, nodesWithin } from './parse_html.ts';

/**
 * What a table of a page becomes. Mails put whole texts into tables to lay them out: there, only rows with several
 * things beside each other are a table's.
 */
export function tableBlocks(table: Element, rows: CellBlocks): Node[] {
  if (rows.length === 1 && rows[0]!.length === 1) return [...rows[0]![0]!];
  if (!isForLayout(table)) return asTable(rows);
  const blocks: Node[] = [];
  for (let from = 0, to = 0; from < rows.length; from = Math.max(to, from + 1)) {
    for (to = from; to < rows.length && hasColumns(rows[to]!); to++);
    if (to - from > 1) blocks.push(...asTable(withoutGaps(rows.slice(from, to))));
    else blocks.push(...asLines(rows[from]!));
  }
  return blocks;
}

function asTable(rows: CellBlocks): Node[] {
  const table = tableOf(rows);
  return table ? [table] : rows.map(rowAsLine);
}

/** What stands beside each other in a row of its own: a few words stay in one line, as a sum and its name. */
function asLines(cells: readonly (readonly Node[])[]): readonly Node[] {
  const filled = cells.filter(isFilled);
  const isShort = ([first, ...others]: readonly Node[]) =>
    others.length === 0 && !first!.childAt(0) && !(first!.delta?.toPlainText() ?? '\n').includes('\n');
  return filled.length > 1 && filled.every(isShort) ? [rowAsLine(filled)] : cells.flat();
}

/** Whether it says so, or one table stands in the other. */
function isForLayout(table: Element): boolean {
  if (/^(presentation|none)$/.test(attributeIn(table, 'role') ?? '')) return true;
  for (let above = table.parentNode; above; above = 'parentNode' in above ? above.parentNode : null) {
    if (above.nodeName === 'table') return true;
  }
  for (const { nodeName } of nodesWithin(table)) if (nodeName === 'table') return true;
  return false;
}

const hasColumns = (cells: readonly (readonly Node[])[]): boolean =>
  cells.filter(isFilled).length > 1 && !cells.flat().some(({ type }) => type === 'table');

const isFilled = (blocks: readonly Node[]): boolean =>
  blocks.some((block) => !block.delta || block.delta.length > 0 || block.childAt(0));

/** Columns that only keep others apart hold nothing. */
function withoutGaps(rows: CellBlocks): CellBlocks {
  const isUsed = rows.reduce<boolean[]>((used, cells) => {
    cells.forEach((blocks, column) => {
      used[column] ||= isFilled(blocks);
    });
    return used;
  }, []);
  return rows.map((cells) => cells.filter((_, column) => isUsed[column]));
}
