import { type CSSProperties, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { moveTo } from '~/base/move_to.ts';
import { useStore } from '~/base/react.ts';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { useMove } from '~/ui_kit/drag/reorder_area.tsx';
import { useKeyboardInset } from '~/ui_kit/sheet/keyboard_inset.ts';
import { isWide } from '~/ui_kit/wide/is_wide.ts';
import { isVisible } from '../../core/fields/field_info.ts';
import { createTextField } from '../fields/create_text_field.ts';
import { showMobileCreateFieldSheet } from '../fields/field_pages.ts';
import { measures } from './grid_measures.ts';
import css from './grid_surface.module.css';
import type { GridTableProps } from './grid_table.tsx';
import { GridHeader } from './header/grid_header.tsx';
import { NewPropertyButton } from './header/new_property_button.tsx';
import { useCellFocus } from './keyboard/use_cell_focus.ts';
import { NewRowButton } from './new_row_button.tsx';
import { GridRows } from './rows/grid_rows.tsx';
import { placeOfRow } from './rows/place_of_row.ts';

const { edge, rowHeight, columnWidth, headerHeight } = measures;
const sizes = {
  '--edge': `${edge}px`,
  '--row-height': `${rowHeight}px`,
  '--column-width': `${columnWidth}px`,
  '--header-height': `${headerHeight}px`,
} as CSSProperties;

/** One surface that scrolls both ways, with the fields' names in place. */
export function GridSurface({ database, name, rowId }: GridTableProps) {
  const { viewId } = database;
  const rows = useStore(database, ({ rows }) => rows);
  const allFields = useStore(database, ({ fields }) => fields);
  const isSorted = useStore(database, ({ sorts }) => sorts.length > 0);
  const fields = useMemo(() => allFields.filter(isVisible), [allFields]);
  const [rowMove, fieldMove] = [useMove('row'), useMove('field')];
  const columns = useMemo(
    () => (fieldMove ? moveTo(fields, fieldMove.from.index, fieldMove.to.index) : fields),
    [fields, fieldMove],
  );

  const isDragging = (rowMove ?? fieldMove) !== undefined;
  const grid = useRef<HTMLTableElement>(null);
  const { focused, focusCell, handlers } = useCellFocus(grid, rows, fields, isDragging);
  const covered = useKeyboardInset();
  useEffect(() => {
    if (covered) grid.current?.querySelector('td:focus-within')?.scrollIntoView({ block: 'nearest' });
  }, [covered]);

  const goToRow = async (id: string) => {
    const row = await placeOfRow(database, id);
    if (row !== undefined) focusCell({ row, column: 0 });
  };
  const showRow = useEffectEvent(goToRow);
  useEffect(() => {
    if (rowId !== undefined) void showRow(rowId);
  }, [rowId]);

  const newRow = useRef<HTMLSpanElement>(null);
  const createRow = async () => {
    const created = await runCommand(send('CreateRow', { viewId }));
    if (created.kind === 'failure') return;
    if (isWide()) return goToRow(created.value.id);
    // The button comes along, so that the next tap makes the next row. Under a mouse it is always in sight.
    await placeOfRow(database, created.value.id);
    newRow.current?.scrollIntoView({ block: 'nearest' });
  };
  const [newFieldId, setNewFieldId] = useState<string>();
  const createField = async () => {
    if (isWide()) setNewFieldId(await createTextField(viewId));
    else await showMobileCreateFieldSheet(viewId);
  };

  return (
    <div className={css.scroller} data-dragging={isDragging || undefined} style={sizes}>
      <div className={css.table} style={{ '--fields': fields.length } as CSSProperties}>
        <table
          ref={grid}
          // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a table that one walks through
          role="grid"
          className={css.grid}
          aria-label={name}
          aria-rowcount={rows.length + 1}
          aria-colcount={fields.length}
          {...handlers}
        >
          <GridHeader database={database} fields={fields} newId={newFieldId} onNew={setNewFieldId} />
          <GridRows
            database={database}
            rows={rows}
            fields={columns}
            isMovable={!isSorted}
            focused={focused}
          />
        </table>
        {/* Where scrolling sideways comes to rest. In the header, which stays in place, it would cost more. */}
        <div className={css.stops}>
          {fields.map(({ field }) => (
            <i key={field.id} />
          ))}
        </div>
        <NewPropertyButton onTap={() => void createField()} />
        <NewRowButton labelRef={newRow} onTap={() => void createRow()} />
      </div>
    </div>
  );
}
