import { type ClipboardContent, fillClipboard, writeClipboard } from '~/platform/clipboard.ts';
import { staysInCell, styleOfCell } from '~/platform/copied_cell.ts';
import { textOfData } from '../../../cells/cell_contents.ts';
import type { CellProps } from '../../../cells/cell_kind.ts';
import { idsOf } from '../../../cells/ids_of_cell.ts';
import { unread } from '../../../core/cells/cell_data.ts';

/** Answers a copy or cut event with the cell's text, and says whether it has it. An empty cell empties the clipboard. */
export async function copyCell(cell: CellProps, event: ClipboardEvent): Promise<boolean> {
  const { cells } = cell.database;
  const ids = idsOf(cell);
  const held = cells.isSettled(ids) ? cells.get(ids) : unread;
  if (held !== unread) return fillClipboard(event, contentOf(textOfData(held, cell.field)));
  event.preventDefault();
  const isRead = await cells.read(ids);
  const read = cells.get(ids);
  return isRead && read !== unread && writeClipboard(contentOf(textOfData(read, cell.field)));
}

/** As a table of one cell: else each of its lines would take a row of its own where it is pasted. */
function contentOf(text: string): ClipboardContent {
  if (!text) return { text };
  const table = document.createElement('table');
  const place = table.insertRow().insertCell();
  const style = styleOfCell(text);
  if (style) place.setAttribute('style', style);
  for (const [index, line] of text.split('\n').entries()) {
    if (index > 0) place.appendChild(document.createElement('br')).setAttribute('style', staysInCell);
    place.append(line);
  }
  return { text, html: table.outerHTML };
}
