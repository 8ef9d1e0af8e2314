import { type CSSProperties, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { moveTo } from '~/base/move_to.ts';
import { useStore } from '~/base/react.ts';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { FloatingAddButton, FloatingButton, FloatingButtons } from '~/ui_kit/elements/floating_buttons.tsx';
import { aboveKeyboard, useKeyboardInset } from '~/ui_kit/sheet/keyboard_inset.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { isWide, useIsWide } from '~/ui_kit/wide/is_wide.ts';
import { loadWideEditors } from '../../cells/cell_kinds.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { isVisible } from '../../core/fields/field_info.ts';
import { createTextField } from '../fields/create_text_field.ts';
import { showMobileCreateFieldSheet } from '../fields/field_pages.ts';
import { openNewRow, openRow } from '../row/open_row.ts';
import type { Lift } from './drag/lift.ts';
import { LineDrag } from './drag/line_drag.tsx';
import { measures } from './grid_measures.ts';
import css from './grid_table.module.css';
import { GridHeader } from './header/grid_header.tsx';
import { NewPropertyButton } from './header/new_property_button.tsx';
import { useCellFocus } from './keyboard/use_cell_focus.ts';
import { NewRowButton } from './new_row_button.tsx';
import { GridRows } from './rows/grid_rows.tsx';
import { placeOfRow } from './rows/place_of_row.ts';

interface GridTableProps {
  readonly database: DatabaseController;
  /** The view's name, which a screen reader says. */
  readonly name: string;
  readonly isEmbedded: boolean;
  /** The row to go to first. */
  readonly rowId: string | undefined;
}

const { edge, rowHeight, columnWidth, headerHeight } = measures;
const sizes = {
  '--edge': `${edge}px`,
  '--row-height': `${rowHeight}px`,
  '--column-width': `${columnWidth}px`,
  '--header-height': `${headerHeight}px`,
} as CSSProperties;

/** An open grid: one surface that scrolls both ways, with the fields' names in place. */
export function GridTable({ database, name, isEmbedded, rowId }: GridTableProps) {
  const rows = useStore(database, ({ rows }) => rows);
  const allFields = useStore(database, ({ fields }) => fields);
  const isSorted = useStore(database, ({ sorts }) => sorts.length > 0);
  const fields = useMemo(() => allFields.filter(isVisible), [allFields]);
  const [rowLift, setRowLift] = useState<Lift>();
  const [fieldLift, setFieldLift] = useState<Lift>();
  const columns = useMemo(
    () => (fieldLift ? moveTo(fields, fieldLift.from, fieldLift.to) : fields),
    [fields, fieldLift],
  );

  const isDragging = (rowLift ?? fieldLift) !== undefined;
  const grid = useRef<HTMLTableElement>(null);
  const newRow = useRef<HTMLSpanElement>(null);
  const { focused, focusCell, handlers } = useCellFocus(grid, rows, fields, isDragging);

  const hasMouse = useIsWide();
  useEffect(() => {
    if (hasMouse) loadWideEditors();
  }, [hasMouse]);

  const { viewId } = database;
  const createRow = async () => {
    const created = await runCommand(send('CreateRow', { viewId }));
    const row = created.kind === 'success' ? await placeOfRow(database, created.value.id) : undefined;
    // The button comes along, so that the next tap makes the next row. Under a mouse it is always in sight.
    if (!isWide()) newRow.current?.scrollIntoView({ block: 'nearest' });
    else if (row !== undefined) focusCell({ row, column: 0 });
    return row;
  };
  const [newFieldId, setNewFieldId] = useState<string>();
  const createField = async () => {
    if (isWide()) setNewFieldId(await createTextField(viewId));
    else await showMobileCreateFieldSheet(viewId);
  };
  const showRow = useEffectEvent(async (id: string) => {
    const row = await placeOfRow(database, id);
    if (row !== undefined) focusCell({ row, column: 0 });
  });
  useEffect(() => {
    if (rowId !== undefined) void showRow(rowId);
  }, [rowId]);

  const covered = useKeyboardInset();
  useEffect(() => {
    if (covered) grid.current?.querySelector('td:focus-within')?.scrollIntoView({ block: 'nearest' });
  }, [covered]);

  return (
    <div
      className={classes(css.place, isEmbedded && css.embedded)}
      style={isEmbedded ? undefined : { paddingBlockEnd: aboveKeyboard(covered) }}
    >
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
            <LineDrag
              axis="x"
              size={columnWidth}
              count={fields.length}
              firstPlace={1}
              lift={fieldLift}
              onLift={setFieldLift}
              onMoved={({ id, to }) => void database.moveField(id, fields[to]!.field.id)}
            >
              <GridHeader
                database={database}
                fields={fields}
                lift={fieldLift}
                newId={newFieldId}
                onNew={setNewFieldId}
              />
            </LineDrag>
            <LineDrag
              axis="y"
              size={rowHeight}
              count={rows.length}
              lift={rowLift}
              onLift={setRowLift}
              onMoved={({ id, to }) => void database.moveRow(id, rows[to]!.rowId)}
            >
              <GridRows
                database={database}
                rows={rows}
                fields={columns}
                lift={rowLift}
                isMovable={!isSorted}
                focused={focused}
              />
            </LineDrag>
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
      {!isEmbedded && !hasMouse && (
        <FloatingButtons>
          {rows[0] && (
            <FloatingButton
              icon="16x/properties"
              label={t('grid.row.openFirst')}
              onTap={() => void openRow({ viewId, rowId: rows[0]!.rowId })}
            />
          )}
          <FloatingAddButton label={t('grid.row.add')} onTap={() => void openNewRow({ viewId })} />
        </FloatingButtons>
      )}
    </div>
  );
}
