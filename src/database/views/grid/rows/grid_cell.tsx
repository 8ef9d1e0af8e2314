import { memo, type Ref, useRef } from 'react';
import { classes } from '~/ui_kit/elements/classes.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { CellHandle, EditableCellStyle, KeyedEditing } from '../../../cells/cell_kind.ts';
import { cellKinds } from '../../../cells/cell_kinds.ts';
import { EditableCell } from '../../../cells/editable_cell.tsx';
import { cellValue } from '../../../core/cells/cell_data.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { openRow, openUnnamedRow } from '../../row/open_row.ts';
import { CellField, type CellFieldHandle } from '../field/cell_field.tsx';
import { isInWriting } from '../field/key_field.tsx';
import { measures } from '../grid_measures.ts';
import type { CellKeys } from '../keyboard/use_grid_keys.ts';
import css from './grid_row.module.css';
import { OpenRowButton } from './open_row_button.tsx';
import { SelectedCell } from './selected_cell.tsx';
import { showWholeCell } from './show_whole_cell.ts';

interface GridCellProps {
  readonly database: DatabaseController;
  readonly row: RowInfo;
  readonly field: FieldInfo;
  readonly column: number;
  readonly style: EditableCellStyle;
  /** Otherwise its place is there and empty. */
  readonly isInSight: boolean;
  /** The keys are in it, or were there last. */
  readonly isSelected: boolean;
  readonly keys: CellKeys;
  /** Opens what can be done with the row. */
  readonly onMenu: (place: Element, isByKeys: boolean) => void;
  /** Columns between this cell and the one before it that aren't drawn. */
  readonly gap: number;
  /** For the cell by which the keyboard lifts the row: the text that tells how. */
  readonly describedBy?: string | undefined;
  readonly ref?: Ref<HTMLTableCellElement>;
  /** The mouse rests on the row whose first cell this is. */
  readonly isUnderMouse: boolean;
}

/** The place of a cell: shows whether the keys are there, and turns taps into what its type makes of them. */
export const GridCell = memo(function GridCell(props: GridCellProps) {
  const { database, row, field, column, style, isInSight, isSelected, keys, onMenu, gap, ref } = props;
  const place = useRef<HTMLTableCellElement>(null);
  const handle = useRef<CellHandle>(null);
  /** Under a mouse, in the selected cell. */
  const text = useRef<CellFieldHandle>(null);
  const cell = { database, row, field };
  const { fieldType, isPrimary } = field.field;
  const { written, hasBox, actionFor } = cellKinds[fieldType];
  const hasMouse = style === 'desktopGrid';
  /** So a click that only closes something changes nothing. */
  const answersAtBox = hasMouse && hasBox;

  /** The table's head or foot may cover a part of it, and whoever has scrolled comes back to it by keys. */
  const show = () => place.current!.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  const put = (words: string) => keys.put(cell, words);
  const edit = (typed?: string) => {
    // A box stays under the mouse that has ticked it.
    if (hasMouse && !hasBox) show();
    const keyed: KeyedEditing = {
      typed,
      onLeft: (step) => keys.go(place.current!, step),
      put,
      onPaste: (pasted, into) => keys.paste(cell, pasted, into),
      onPressed: keys.press,
    };
    handle.current?.requestFocus(hasMouse ? keyed : undefined);
  };
  const open = () => void openRow({ viewId: database.viewId, rowId: row.rowId });
  /** On a phone a row is opened by its name, and named on its own page. */
  const openByName = () => {
    const name = { viewId: database.viewId, rowId: row.rowId, fieldId: field.field.id };
    const isUnnamed = cellValue(database.cells.get(name), [FieldType.RichText]) === '';
    void (isUnnamed ? openUnnamedRow : openRow)(name);
  };
  const tap = () => {
    if (hasMouse && written && !hasBox) {
      show();
      text.current?.open();
      return 'andWrites';
    }
    if (isPrimary && !hasMouse) openByName();
    else edit();
    return undefined;
  };
  const write = () => {
    const action = hasMouse ? undefined : actionFor?.(cell);
    if (action) action.onTap();
    else tap();
  };
  /** On a phone its keyboard goes. */
  const stopWriting = () => (hasMouse ? text.current?.close() : place.current!.focus());
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the keys of all cells are the grid's
    <td
      ref={(element) => {
        place.current = element;
        if (typeof ref === 'function') ref(element);
      }}
      tabIndex={-1}
      aria-colindex={column + 1}
      aria-describedby={props.describedBy}
      className={classes(css.cell, answersAtBox && css.answersAtBox)}
      style={gap ? { marginInlineStart: gap * measures.columnWidth } : undefined}
      // The table rests with a column at its edge until somebody writes there.
      onFocus={({ currentTarget, target }) => {
        if (!hasMouse && written && target !== currentTarget) showWholeCell(currentTarget);
      }}
      onClick={({ currentTarget, target }) => {
        // What opens from a cell lies elsewhere on the page, and keeps its taps.
        if (!currentTarget.contains(target as Node) || isWrittenIn(currentTarget)) return;
        // A document around the table keeps the focus in its text. It has to come back here.
        const { rowId } = row;
        if (!currentTarget.contains(document.activeElement)) keys.select({ rowId, fieldId: field.field.id });
        if (!answersAtBox || (target as Element).closest('[data-box]')) tap();
      }}
    >
      {isInSight && <EditableCell ref={handle} database={database} row={row} field={field} style={style} />}
      {isSelected && (
        <>
          <SelectedCell
            keys={keys}
            cell={cell}
            hasLines={written?.hasLines === true}
            tap={tap}
            write={write}
            stopWriting={stopWriting}
            giveBack={() => (hasMouse ? text.current?.giveBack() : stopWriting())}
            openMenu={() => onMenu(place.current!, true)}
          />
          {hasMouse && <CellField key={fieldType} ref={text} cell={cell} onTyped={edit} onLeft={put} />}
        </>
      )}
      {isPrimary && hasMouse && (isSelected || props.isUnderMouse) && <OpenRowButton onTap={open} />}
    </td>
  );
});

function isWrittenIn(place: Element): boolean {
  const { activeElement } = document;
  return activeElement !== null && place.contains(activeElement) && isInWriting({ target: activeElement });
}
