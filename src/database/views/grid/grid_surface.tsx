/*
 * Draws a database's grid and joins its selection, keys, dragging, pasting and new rows. Rows,
 * fields and sorts are read from the database's store, and only the visible fields become columns.
 * The selection and key handling from `useGridKeys` serve both the table and the foot below it.
 * Whoever leaves the table at its end takes a field along in `filled`, which `createRow` and
 * `pasteRows` read later. A new or pasted row is selected only once `hasRow` has found it.
 */
import {
  type CSSProperties,
  type RefObject,
  useEffect,
  useEffectEvent,
  useMemo,
  useRef,
  useState,
} from 'react';
import { moveTo } from '~/base/move_to.ts';
import { useStore } from '~/base/react.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { callKeyboard, whenComposed } from '~/platform/call_keyboard.ts';
import { watchPresses } from '~/platform/watch_presses.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { useMove } from '~/ui_kit/drag/reorder_area.tsx';
import { useKeyboardInset } from '~/ui_kit/sheet/keyboard_inset.ts';
import { useSwipesAside } from '~/ui_kit/stack/use_swipes_aside.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { hasMouse, useHasMouse } from '~/ui_kit/wide/is_wide.ts';
import { isVisible } from '../../core/fields/field_info.ts';
import { createTextField } from '../fields/create_text_field.ts';
import { showMobileCreateFieldSheet } from '../fields/field_pages.ts';
import { historyOf } from '../history/table_history.ts';
import { hasRow } from '../row/has_row.ts';
import { openRow } from '../row/open_row.ts';
import { pasteInto } from './clipboard/paste_cells.ts';
import { keyFieldIn } from './field/key_field.tsx';
import { putWords } from './field/put_words.ts';
import { measures } from './grid_measures.ts';
import css from './grid_surface.module.css';
import type { GridTableProps } from './grid_table.tsx';
import { GridHeader } from './header/grid_header.tsx';
import { NewPropertyButton } from './header/new_property_button.tsx';
import { useGridKeys } from './keyboard/use_grid_keys.ts';
import { NewRowButton } from './new_row_button.tsx';
import { GridRows } from './rows/grid_rows.tsx';
import { useHiddenEdges } from './use_hidden_edges.ts';

const { edge, rowHeight, columnWidth, headerHeight } = measures;
/**
 * The stylesheet gets the same numbers as the code, so `rowHeight` arrives as `52px`. The cast is
 * needed because `CSSProperties` has no custom properties.
 */
const sizes = {
  '--edge': `${edge}px`,
  '--row-height': `${rowHeight}px`,
  '--column-width': `${columnWidth}px`,
  '--header-height': `${headerHeight}px`,
} as CSSProperties;

/**
 * The ref is filled by the `NewRowButton` rendered below, so it is null until mounting. That is
 * why `newRow.current!` stands only in callbacks.
 */
interface GridSurfaceProps extends GridTableProps {
  /** The foot of the table, which makes new rows. */
  readonly newRow: RefObject<HTMLDivElement | null>;
  /** Makes a row on its own page. */
  readonly openNew: () => Promise<void>;
}

/** One surface that scrolls both ways, with the fields' names in place. */
export function GridSurface(props: GridSurfaceProps) {
  const { database, name, isEmbedded, rowId, newRow, openNew } = props;
  const { viewId } = database;
  const rows = useStore(database, ({ rows }) => rows);
  const allFields = useStore(database, ({ fields }) => fields);
  const isSorted = useStore(database, ({ sorts }) => sorts.length > 0);
  const fields = useMemo(() => allFields.filter(isVisible), [allFields]);
  const [rowMove, fieldMove] = [useMove('row'), useMove('field')];
  // During a field's drag only the rows get this moved order. The header and the keys keep working
  // with `fields`.
  const columns = useMemo(
    () => (fieldMove ? moveTo(fields, fieldMove.from.index, fieldMove.to.index) : fields),
    [fields, fieldMove],
  );

  const isDragging = (rowMove ?? fieldMove) !== undefined;
  const grid = useRef<HTMLTableElement>(null);
  /** The field that somebody goes on with in a new row, when it isn't the first. */
  const filled = useRef<string>(undefined);
  const history = historyOf(database);
  // What `follow` returns becomes the effect's cleanup, run on unmounting or when `history` is
  // another object.
  useEffect(() => history.follow(), [history]);
  const { selected, select, keys, handlers } = useGridKeys(grid, {
    history,
    rows,
    fields,
    isDragging,
    hasPage: !isEmbedded,
    // The field is noted before the focus moves, so that whatever is typed at the foot finds its
    // column.
    onEnd: (below) => {
      filled.current = below;
      keyFieldIn(newRow.current!)?.focus();
      // By itself the browser shows only the field's line.
      newRow.current!.scrollIntoView({ block: 'nearest' });
    },
  });
  useSwipesAside();
  const scroller = useRef<HTMLDivElement>(null);
  const hasBars = useHasMouse();
  useHiddenEdges(scroller, isEmbedded && !hasBars);
  const covered = useKeyboardInset();
  // Runs whenever the covered height changes. At 0 nothing scrolls, and `nearest` leaves a cell
  // alone that is already in full view.
  useEffect(() => {
    if (covered) grid.current?.querySelector('td:focus-within')?.scrollIntoView({ block: 'nearest' });
  }, [covered]);

  /** Selects a row's name, or whatever stands first. False when the row doesn't come. */
  const selectRow = async (rowId: string, fieldId = fields[0]?.field.id ?? ''): Promise<boolean> => {
    const isThere = await hasRow(database, rowId);
    await whenComposed();
    if (isThere) select({ rowId, fieldId });
    return isThere;
  };
  // `selectRow` is made anew in each render. As a dependency of the effect it would pull the
  // selection back to `rowId` every time, while this way only a new `rowId` does.
  const showRow = useEffectEvent(selectRow);
  useEffect(() => {
    if (rowId !== undefined) void showRow(rowId);
  }, [rowId]);

  /**
   * Under a mouse its name is written at once, or the column that was being filled. What is typed before the row is there
   * waits for it.
   */
  const createRow = async (typed?: string) => {
    if (!hasMouse()) return openNew();
    // The noted field counts only if something was typed. If it is no longer visible, the search
    // finds nothing and the primary field is begun instead, which is looked up among all fields,
    // hidden ones included.
    const below = typed === undefined ? undefined : fields.find(({ field }) => field.id === filled.current);
    const begun = below ?? allFields.find(({ field }) => field.isPrimary);
    let left: string | undefined;
    const endCall = callKeyboard(begun?.field.name || t('grid.row.titlePlaceholder'), {
      typed,
      keepsTabs: true,
      // This can happen while the calls below are still awaited, so `left` is read only after
      // `hasRow` has answered.
      onLeft: (words) => {
        left = words;
      },
    });
    const created = await runCommand(history.createRow());
    // Without a row no cell will take over the typing, so the call is ended here.
    if (created.kind === 'failure') return endCall();
    const { id: rowId } = created.value;
    const fieldId = below?.field.id ?? fields[0]?.field.id ?? '';
    // Words left behind go straight into the row, and the selection stays as it is. With none, the
    // row is selected.
    if ((await hasRow(database, rowId)) && left) return putWords(database, { rowId, fieldId }, left, fieldId);
    // A filter keeps it out of the table, but not its name.
    if (!(await selectRow(rowId, fieldId))) void openRow({ viewId, rowId });
  };
  const pasteRows = async (clipboard: DataTransfer) => {
    // Asked before anything is awaited, as the focus may move meanwhile. With the focus elsewhere,
    // no field is passed on.
    const isFilling = document.activeElement === keyFieldIn(newRow.current!);
    // Watching starts before the paste, so that a press made during it keeps the selection from
    // jumping to the pasted row.
    const hasPressed = watchPresses();
    const first = await pasteInto(database, { fieldId: isFilling ? filled.current : undefined }, clipboard);
    if (first && !hasPressed()) await selectRow(first.rowId, first.fieldId);
  };
  const [newFieldId, setNewFieldId] = useState<string>();
  const createField = async () => {
    // The new field's id reaches the header as `newId`, and the header can change it through
    // `onNew`.
    if (hasMouse()) setNewFieldId(await createTextField(viewId));
    else await showMobileCreateFieldSheet(viewId);
  };

  // React would write a false `data-dragging` as the text "false", and the attribute would still
  // be there, hence `undefined`. The row count includes the header: 10 rows give 11.
  return (
    <div
      ref={scroller}
      className={css.scroller}
      data-below-bar=""
      data-dragging={isDragging || undefined}
      style={sizes}
    >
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
            selected={selected}
            keys={keys}
          />
        </table>
        {/* Where scrolling sideways comes to rest. In the header, which stays in place, it would cost more. */}
        <div className={css.stops}>
          {fields.map(({ field }) => (
            <i key={field.id} />
          ))}
        </div>
        <i className={css.end} />
        <NewPropertyButton onTap={() => void createField()} />
        <NewRowButton
          ref={newRow}
          onTap={(typed) => void createRow(typed)}
          onPaste={(clipboard) => void pasteRows(clipboard)}
          onKeyDown={(event) => {
            // Keys that belong to a word being composed are left alone. Otherwise the grid's own
            // keys go first, and `pressBehind` is tried only if they decline and the event comes
            // from the key field. The browser's default is stopped only when one of them took the
            // key.
            if (belongsToWord(event.nativeEvent)) return;
            const isBehind = event.target === keyFieldIn(newRow.current!);
            if (keys.press(event) || (isBehind && keys.pressBehind(event))) event.preventDefault();
          }}
        />
      </div>
    </div>
  );
}
