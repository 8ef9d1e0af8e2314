import {
  type KeyboardEvent,
  type PointerEvent,
  type RefObject,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useStore } from '~/base/react.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { firstSelectable } from '~/editor/services/blocks/block_rules.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { followPointer } from '~/editor/services/selection/follow_pointer.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { keepMoves } from '~/ui_kit/pull/keep_moves.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { openWidthSheet } from '../../toolbar/width_sheet.tsx';
import { writingPlaceIn } from '../writing_place.ts';
import { type TableDirection, TableEdit } from './table_edit.ts';
import { gridOf, numberIn } from './table_grid.ts';
import { openTableMenu } from './table_menu.tsx';
import css from './table_tools.module.css';

/**
 * Fingers don't hover: what changes a table shows while the caret stands in it. Whoever then leaves the text with
 * Escape finds it with the tab key.
 */

/** The cell that people write in, or wrote in last if they are nowhere in the text now. */
function useCellInUse(table: Node): { column: number; row: number; isLeft: boolean } | null {
  const { state, editable } = useEditorView();
  const writing = writingPlaceIn(state);
  const isLeft = useStore(writing, ({ isWriting }) => !isWriting);
  const cell = useStore(writing, (now) => (now.cell?.parent === table ? now.cell : null));
  const caretPlace =
    cell && ['colPosition', 'rowPosition'].map((key) => attributeOf(cell.attributes, key)).join(' ');
  const [place, setPlace] = useState(caretPlace);
  if (!isLeft && place !== caretPlace) setPlace(caretPlace);
  if (place === null || !editable) return null;
  const [column, row] = place.split(' ').map(Number);
  const { rows } = gridOf(table);
  // It may have gone since.
  return { column: Math.min(column!, rows[0]!.length - 1), row: Math.min(row!, rows.length - 1), isLeft };
}

/** Adds a row or a column at the table's end. */
export function AddButtons({ table }: { table: Node }) {
  const { state } = useEditorView();
  const inUse = useCellInUse(table);
  if (!inUse) return null;
  const add = (direction: TableDirection) => {
    const { rows } = gridOf(table);
    TableEdit.add(state, table, { direction, index: direction === 'row' ? rows.length : rows[0]!.length });
  };
  return (
    <>
      {(['col', 'row'] as const).map((direction) => (
        <TapArea
          key={direction}
          data-text-tools
          data-left={inUse.isLeft || undefined}
          className={classes(css.add, css[direction])}
          label={t(direction === 'row' ? 'editor.rowAddAfter' : 'editor.colAddAfter')}
          onTap={() => add(direction)}
        >
          {signsOn(table, direction).map((sign) => (
            <SvgIcon key={sign} icon="16x/add" size={16} />
          ))}
        </TapArea>
      ))}
    </>
  );
}

/** So many rows are in sight at once, on any screen. */
const fewRows = 8;

/** Beside a long table there is always a plus in sight: what scrolls sideways can't keep one there. */
const signsOn = (table: Node, direction: TableDirection): readonly number[] => {
  const count = direction === 'col' ? Math.ceil(gridOf(table).rows.length / fewRows) : 1;
  return Array.from({ length: count }, (_, index) => index);
};

interface TableHandlesProps {
  table: Node;
  /** Holds the rows. */
  body: RefObject<HTMLElement | null>;
  /** Shows the columns with these widths while a finger drags; null shows them as they are stored. */
  onWidths: (widths: readonly number[] | null) => void;
}

/** Open the menus of the caret's row and column, and make the column wider. */
export function TableHandles(props: TableHandlesProps) {
  const inUse = useCellInUse(props.table);
  return inUse && <Handles {...props} {...inUse} />;
}

function Handles({
  table,
  body,
  onWidths,
  column,
  row,
  isLeft,
}: TableHandlesProps & { column: number; row: number; isLeft: boolean }) {
  const { state, drawnBlocks } = useEditorView();
  const layer = useRef<HTMLDivElement>(null);
  const [open, setOpen] = useState<{ direction: TableDirection; isColoring: boolean } | null>(null);
  const [width, setWidth] = useState(0);
  const cell = gridOf(table).rows[row]?.[column];
  const { widened } = useWidthDrag({ table, body, onWidths, column });

  useLayoutEffect(() => {
    const place = () => {
      const box = cell && drawnBlocks.frameOf(cell)?.getBoundingClientRect();
      if (!box) return;
      setWidth(Math.round(box.width));
      const own = layer.current!;
      const origin = own.getBoundingClientRect();
      const whole = body.current!.getBoundingClientRect();
      const sizes = {
        '--cell-left': box.left - origin.left,
        '--cell-top': box.top - origin.top,
        '--cell-width': box.width,
        '--cell-height': box.height,
        '--table-left': whole.left - origin.left,
        '--table-width': whole.width,
        '--table-top': whole.top - origin.top,
        '--table-height': whole.height,
      };
      for (const [name, size] of Object.entries(sizes)) own.style.setProperty(name, `${size}px`);
    };
    place();
    const scroller = body.current!.closest('[data-scrolls-sideways]')!;
    scroller.addEventListener('scroll', place, { passive: true });
    const sizes = new ResizeObserver(place);
    sizes.observe(body.current!);
    return () => {
      scroller.removeEventListener('scroll', place);
      sizes.disconnect();
    };
  });

  const chooseWidth = () =>
    openWidthSheet({
      name: t('editor.colWidth', { column: column + 1 }),
      width: drawnWidths(body.current!)[column]!,
      widen: (by) => {
        const widths = widened(drawnWidths(body.current!), by);
        TableEdit.setColumnWidths(state, table, widths);
        return widths[column]!;
      },
    });
  const openMenu = async (direction: TableDirection) => {
    // Then people go on in that cell.
    const text = cell && firstSelectable(state, cell);
    if (!state.selection && text) state.selection = caretAt(text.path);
    setOpen({ direction, isColoring: false });
    const index = direction === 'row' ? row : column;
    const onColoring = (isColoring: boolean) => setOpen({ direction, isColoring });
    await openTableMenu(state, table, { direction, index }, { onColoring, chooseWidth });
    setOpen(null);
  };
  return (
    <div ref={layer} className={css.handles} data-left={isLeft || undefined}>
      {open && !open.isColoring && (
        <div className={classes(css.mark, css[open.direction])} data-mark="true" />
      )}
      {(['col', 'row'] as const).map((direction) => (
        <div key={direction} className={classes(css.track, css[direction])} data-text-tools>
          <TapArea
            className={css.handle}
            data-open={open?.direction === direction || undefined}
            label={t(direction === 'row' ? 'editor.rowActions' : 'editor.colActions')}
            aria-haspopup="dialog"
            onTap={() => void openMenu(direction)}
          >
            <SvgIcon icon="16x/drag_element" size={16} />
          </TapArea>
        </div>
      ))}
      <WidthHandle table={table} body={body} column={column} width={width} onWidths={onWidths} />
    </div>
  );
}

interface WidthHandleProps extends TableHandlesProps {
  column: number;
  width: number;
}

/** With an arrow key. */
const step = 10;
/** As wide as the app is on a phone. Where there is more room, a column may be wider. */
const widest = 480;

/** What a drag of the line behind a column does. The new width is stored once, when it is let go. */
function useWidthDrag({ table, body, column, onWidths }: TableHandlesProps & { column: number }) {
  const { state } = useEditorView();
  const least = numberIn(table.attributes, 'colMinimumWidth') ?? 40;
  const widened = (widths: readonly number[], by: number) =>
    widths.with(column, Math.max(least, Math.round(widths[column]! + by)));
  /** Which way it grows. */
  const onwards = () => (getComputedStyle(body.current!).direction === 'rtl' ? -1 : 1);
  const hold = (event: PointerEvent<HTMLElement>) => {
    const startX = event.clientX;
    const widths = drawnWidths(body.current!);
    let dragged: readonly number[] | null = null;
    followPointer(event.nativeEvent, event.currentTarget, {
      scrollAtEdge: () => false,
      moved: ({ x }) => {
        // A mere tap goes to the text beneath.
        if (!dragged && Math.abs(x - startX) < 3) return;
        dragged = widened(widths, (x - startX) * onwards());
        onWidths(dragged);
      },
      ended: (isTaken) => {
        if (dragged && !isTaken) TableEdit.setColumnWidths(state, table, dragged);
        onWidths(null);
      },
    });
  };
  return { hold, widened, onwards, least };
}

/** A mouse finds a grip on the line behind each column. */
export function WidthGrips(props: TableHandlesProps) {
  const { editable } = useEditorView();
  const columns = gridOf(props.table).rows[0]!.length;
  if (!editable) return null;
  return (
    <div className={css.grips} aria-hidden>
      {Array.from({ length: columns }, (_, column) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: it is nothing but its place
        <WidthGrip key={column} {...props} column={column} />
      ))}
    </div>
  );
}

function WidthGrip(props: TableHandlesProps & { column: number }) {
  const { hold } = useWidthDrag(props);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the mark in the caret's column answers keys
    <div
      className={css.grip}
      data-handle="line"
      // The text keeps the focus.
      onMouseDown={(event) => event.preventDefault()}
      onPointerDown={hold}
    />
  );
}

/** The mark on the line behind the caret's column. */
function WidthHandle({ width, ...place }: WidthHandleProps) {
  const { table, body, column } = place;
  const { state } = useEditorView();
  const { rows } = gridOf(table);
  const { hold, widened, onwards, least } = useWidthDrag(place);
  const press = (event: KeyboardEvent) => {
    const change = { ArrowRight: step, ArrowLeft: -step }[event.key];
    if (!change) return;
    event.preventDefault();
    TableEdit.setColumnWidths(state, table, widened(drawnWidths(body.current!), change * onwards()));
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: an <hr> takes no keys
    <div
      ref={keepMoves}
      className={css.width}
      data-handle="width"
      data-last={column === rows[0]!.length - 1 || undefined}
      role="separator"
      tabIndex={0}
      aria-orientation="vertical"
      aria-label={t('editor.colWidth', { column: column + 1 })}
      aria-valuenow={width}
      aria-valuemin={least}
      aria-valuemax={Math.max(width, widest)}
      onKeyDown={press}
      // The text keeps the focus, and the phone its keyboard.
      onMouseDown={(event) => event.preventDefault()}
      onPointerDown={hold}
    >
      <span />
    </div>
  );
}

/** As the browser has laid out the columns, without the lines between them. */
const drawnWidths = (body: HTMLElement): number[] =>
  [...body.querySelector('[role="row"]')!.children].map((cell) => {
    const line = Number.parseFloat(getComputedStyle(cell.firstElementChild ?? cell).borderInlineEndWidth);
    return Math.round(cell.getBoundingClientRect().width - line);
  });
