/*
 * Draws the head row of a grid, with each field placed at its column number times one shared
 * width. While a field is dragged, the others are drawn where they would be after the move, and an
 * empty cell marks the room for it. A click or Enter opens a field's editor; a field that was just
 * made opens its own. A made field is also scrolled into sight, once its page is on top.
 */
import {
  memo,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { shorten } from '~/base/short_text.ts';
import { placeAfter } from '~/ui_kit/drag/reorder_move.ts';
import { useReorderItem } from '~/ui_kit/drag/use_reorder_item.ts';
import { useReorderLine } from '~/ui_kit/drag/use_reorder_line.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { LineLengths } from '~/ui_kit/long_list/line_lengths.ts';
import { useIsOnTop } from '~/ui_kit/stack/use_page.ts';
import { fieldTypeIcon } from '../../../cells/cell_kinds.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import { takeMadeField } from '../../fields/made_field.ts';
import { openFieldEditor } from '../../fields/open_field_editor.ts';
import { measures } from '../grid_measures.ts';
import css from './grid_header.module.css';

interface GridHeaderProps {
  readonly database: DatabaseController;
  readonly fields: readonly FieldInfo[];
  /** A field that was just made, and wants a name. */
  readonly newId: string | undefined;
  readonly onNew: (fieldId: string | undefined) => void;
}

/**
 * One object is enough for every grid, since columns share one width: column 3 starts at three
 * widths.
 */
const lengths = new LineLengths(measures.columnWidth);

/** The fields' names. They stay in place while the rows scroll below them. */
export function GridHeader({ database, fields, newId, onNew }: GridHeaderProps) {
  const line = useRef<HTMLTableRowElement>(null);
  // Keeps its identity while `fields` does, so the layout effect that depends on it doesn't run at
  // every render.
  const ids = useMemo(() => fields.map(({ field }) => field.id), [fields]);
  // The first field names the rows, and stays where people look for it.
  const move = useReorderLine(
    { kind: 'field', list: 'fields', isHorizontal: true, ids, lengths, fixed: 1 },
    line,
  );
  useMadeFieldInSight(line, database.viewId, ids);
  return (
    <thead className={css.header}>
      <tr ref={line} aria-rowindex={1} className={classes(css.fields, move && css.moving)}>
        {fields.map((field, column) => (
          <FieldHeader
            key={field.field.id}
            database={database}
            field={field}
            column={move ? placeAfter(column, move.from.index, move.to.index) : column}
            liftedFrom={move?.id === field.field.id ? move.from.index : undefined}
            isNew={field.field.id === newId}
            onNew={onNew}
          />
        ))}
        {move && (
          <td
            aria-hidden
            data-room=""
            className={css.field}
            style={{ insetInlineStart: move.to.index * measures.columnWidth }}
          />
        )}
      </tr>
    </thead>
  );
}

/** Shows the field that somebody has just made, once nothing lies over the table. */
function useMadeFieldInSight(
  line: RefObject<HTMLElement | null>,
  viewId: string,
  ids: readonly string[],
): void {
  const isOnTop = useIsOnTop();
  const known = useRef(ids);
  useLayoutEffect(() => {
    // Leaves `known` as it is while something covers the table, so a field made meanwhile still
    // counts as added afterwards.
    if (!isOnTop) return;
    const added = ids.find((id) => !known.current.includes(id));
    known.current = ids;
    // The made field is asked for only when an id was added, so a move or removal doesn't take it.
    // With a and b known and a, c, b present, `added` is c.
    if (added === undefined || !takeMadeField(viewId)) return;
    const field = line.current!.querySelector(`[data-id="${added}"]`);
    field?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [line, viewId, ids, isOnTop]);
}

interface FieldHeaderProps {
  readonly database: DatabaseController;
  readonly field: FieldInfo;
  readonly column: number;
  /**
   * The column it was lifted from, or undefined when it isn't being moved. The header keeps that
   * place and `drag.style` is applied on top, while `column` already counts with the move.
   */
  readonly liftedFrom: number | undefined;
  readonly isNew: boolean;
  readonly onNew: (fieldId: string | undefined) => void;
}

const FieldHeader = memo(function FieldHeader({
  database,
  field: { field },
  column,
  liftedFrom,
  isNew,
  onNew,
}: FieldHeaderProps) {
  const header = useRef<HTMLTableCellElement>(null);
  const [isOpen, setOpen] = useState(false);
  const open = async () => {
    setOpen(true);
    onNew(await openFieldEditor({ database, fieldId: field.id, target: header.current!, isNew }));
    setOpen(false);
  };
  // Sees the latest field and database without being a dependency, so the effect below runs when
  // `isNew` changes and not at every rename.
  const openNew = useEffectEvent(() => {
    header.current!.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    // Where the focus comes back to.
    header.current!.focus({ preventScroll: true });
    void open();
  });
  useEffect(() => {
    if (isNew) openNew();
  }, [isNew]);
  const drag = useReorderItem({
    kind: 'field',
    list: 'fields',
    id: field.id,
    nameOf: () => field.name,
    canMove: column > 0,
  });
  return (
    <th
      ref={(element) => {
        // The whole header is both the dragged item and its handle, and the editor needs the same
        // element as its target.
        header.current = element;
        drag.ref(element);
        drag.handleRef(element);
      }}
      scope="col"
      data-id={field.id}
      tabIndex={-1}
      aria-colindex={column + 1}
      aria-haspopup="dialog"
      aria-expanded={isOpen}
      aria-describedby={drag.describedBy}
      className={classes(css.field, liftedFrom !== undefined && css.lifted)}
      style={{ insetInlineStart: (liftedFrom ?? column) * measures.columnWidth, ...drag.style }}
      {...drag.listeners}
      onKeyDown={(event) => {
        // This handler follows the spread listeners and replaces theirs, so it has to pass other
        // keys on. While the field is lifted, Enter goes to the drag too and opens no editor.
        if (event.key === 'Enter' && liftedFrom === undefined) void open();
        else drag.listeners?.onKeyDown?.(event);
      }}
      onClick={() => void open()}
    >
      <SvgIcon icon={fieldTypeIcon(field.fieldType)} size={18} />
      <StyledText overflow="ellipsis">{shorten(field.name)}</StyledText>
    </th>
  );
});
