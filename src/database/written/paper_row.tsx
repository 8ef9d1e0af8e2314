/*
 * Draws a row's title and a table of its properties, but only while the page is being printed.
 * State and cells are read straight from the controller, so paper gets what they hold at the
 * moment of drawing.
 */
import css from '~/ui_kit/paper/paper.module.css';
import { PaperTitle } from '~/ui_kit/paper/paper_title.tsx';
import { useIsPrinting } from '~/ui_kit/paper/use_is_printing.ts';
import type { DatabaseController } from '../core/database_controller.ts';
import { isVisible } from '../core/fields/field_info.ts';
import type { RowInfo } from '../core/rows/row_info.ts';
import { writtenCell } from './written_cell.ts';

interface PaperRowProps {
  readonly database: DatabaseController;
  readonly row: RowInfo;
}

/** A row's name and its properties on paper, above its notes. */
export function PaperRow({ database: { state, cells }, row }: PaperRowProps) {
  const isPrinting = useIsPrinting();
  if (!isPrinting) return null;
  const { rowId, rowMeta } = row;
  // The primary field is kept even when it is hidden, because the title is taken from it.
  const written = state.fields
    .filter((field) => field.field.isPrimary || isVisible(field))
    .map((field) => ({
      ...field.field,
      text: writtenCell(cells.get({ rowId, fieldId: field.field.id }), field),
    }));
  // Properties without text are left out, and if none remains, so is the table.
  const properties = written.filter(({ isPrimary, text }) => !isPrimary && text);
  return (
    <>
      <PaperTitle
        name={written.find(({ isPrimary }) => isPrimary)?.text ?? ''}
        emoji={rowMeta.icon || undefined}
      />
      {properties.length > 0 && (
        <table className={css.table} data-paper>
          <tbody>
            {properties.map(({ id, name, text }) => (
              <tr key={id}>
                <th>{name}</th>
                <td>{text}</td>
              </tr>
            ))}
          </tbody>
        </table>
      )}
    </>
  );
}
