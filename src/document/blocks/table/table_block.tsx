// biome-ignore-all lint/a11y/useSemanticElements: the browser can't pass over the rows of an HTML table

import {
  type CSSProperties,
  memo,
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { CellRows } from '~/editor/core/block_type.ts';
import { detectTextDirection } from '~/editor/core/letter_direction.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { isMultiline } from '~/editor/services/blocks/block_rules.ts';
import { DrawnSection } from '~/editor/services/blocks/drawn_section.tsx';
import { groundOf } from '~/editor/services/blocks/ground.ts';
import { PageDrawing } from '~/editor/services/blocks/page_drawing.ts';
import { resolveTextDirection } from '~/editor/services/blocks/text_direction.ts';
import { useFactOf } from '~/editor/services/blocks/use_node.ts';
import { useSections } from '~/editor/services/blocks/use_sections.ts';
import { watchBefore } from '~/editor/services/blocks/watch_before.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileBlockActionButtons } from '../../block_actions/mobile_block_action_buttons.tsx';
import css from './table_block.module.css';
import { colorKeys, TableEdit } from './table_edit.ts';
import { columnWidthsOf, gridOf, numberIn } from './table_grid.ts';
import { AddButtons, TableHandles, WidthGrips } from './table_tools.tsx';

export default {
  table: ({ node }) => <TableBlock node={node} />,
  'table/cell': ({ node }) => <TableCell node={node} />,
} satisfies BlockComponentBuilders;

function TableBlock({ node }: { node: Node }) {
  const { state, style, layoutDirection } = useEditorView();
  const body = useRef<HTMLDivElement>(null);
  const [widths, setWidths] = useState<readonly number[] | null>(null);
  // The cells keep the widths, the names and the numbers, and tell nobody but those who draw them.
  const heads = headsOf(node);
  useFactOf(heads, () =>
    [
      ...heads.map(({ id }) => id),
      ...columnWidthsOf(node),
      ...leastWidths(node),
      directionOfNames(node),
    ].join(),
  );
  const direction = useSyncExternalStore(
    useCallback((changed) => watchBefore(node, (before) => before.subscribe(changed), changed), [node]),
    () => {
      const ofNames = directionOfNames(node);
      if (ofNames === 'rtl') return ofNames;
      return resolveTextDirection(node, {
        defaultDirection: style.defaultTextDirection ?? 'auto',
        layoutDirection: ofNames ?? layoutDirection,
        isCode: (other) => isMultiline(state, other),
        drawnDirection: () => null,
      });
    },
  );
  return (
    <div className={css.place}>
      <MobileBlockActionButtons node={node} direction={direction}>
        <div className={css.scroller} data-scrolls-sideways>
          <div className={css.frame} style={columnsStyle(node, widths ?? columnWidthsOf(node))}>
            <TableBody table={node} ref={body} />
            <WidthGrips table={node} body={body} onWidths={setWidths} />
            <AddButtons table={node} />
          </div>
        </div>
        <TableHandles table={node} body={body} onWidths={setWidths} />
      </MobileBlockActionButtons>
    </div>
  );
}

/** The first cell of each column, whose width all others have, and the blocks by which it is wide enough. */
function headsOf(table: Node): Node[] {
  const { rows } = gridOf(table);
  const cells = rows[0]!.map((_, column) => rows.find((row) => row[column])?.[column]);
  return [...cells, ...firstRows(rows).flatMap((row) => row.map((cell) => cell?.childAt(0)))].filter(
    (node) => !!node,
  );
}

/** Names from right to left set the direction of the columns. English ones don't, as they stand in any text. */
function directionOfNames(table: Node) {
  const [names = []] = gridOf(table).rows;
  return detectTextDirection(names.map((cell) => cell?.childAt(0)?.delta?.toPlainText()).join(' '));
}

/** So many cells are drawn together. Off the screen the browser passes over them. */
const sectionSize = 100;
const usualRowHeight = 42;

function TableBody({ table, ref }: { table: Node; ref: RefObject<HTMLDivElement | null> }) {
  const { drawnBlocks } = useEditorView();
  const [drawing] = useState(() => new PageDrawing());
  const { rows } = gridOf(table);
  const keys = rowKeys(rows);
  const sections = useSections(keys, Math.ceil(sectionSize / rows[0]!.length));
  useLayoutEffect(() => {
    const stops = [drawing.addChapter(ref.current!), drawnBlocks.addDrawing(table, drawing)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [drawing, drawnBlocks, table, ref]);
  useEffect(() => () => drawing.close(), [drawing]);

  let next = 0;
  const drawn = sections.map(({ key, items, atOnce }) => {
    const first = next;
    next += items.length;
    const own = rows.slice(first, next);
    return (
      <DrawnSection
        key={key}
        role="rowgroup"
        drawing={drawing}
        blocks={own.flat().filter((cell) => cell !== null)}
        atOnce={atOnce}
        guessedHeight={items.length * usualRowHeight}
        draw={() =>
          own.map((cells, index) => (
            <TableRow key={items[index]} table={table} cells={cells} row={first + index} />
          ))
        }
      />
    );
  });
  return (
    <div ref={ref} role="table" aria-label={t('editor.table')} className={css.table}>
      {drawn}
    </div>
  );
}

/** Columns that nobody has given a width share the room that is there. */
function columnsStyle(table: Node, widths: readonly (number | null)[]): CSSProperties {
  const usual = numberIn(table.attributes, 'colDefaultWidth') ?? 80;
  const line = numberIn(table.attributes, 'borderWidth') ?? 2;
  const needed = leastWidths(table);
  const leastOf = (column: number) => Math.max(usual, needed[column] ?? 0);
  const least = widths.reduce<number>((sum, width, column) => sum + (width ?? leastOf(column)) + line, line);
  const isFixed = widths.every((width) => width !== null);
  const columns = widths.map((width, column) =>
    width === null ? `minmax(${leastOf(column) + line}px, 1fr)` : `${width + line}px`,
  );
  return {
    '--line-width': `${line}px`,
    '--columns': columns.join(' '),
    '--paper-columns': widths.map((width, column) => `minmax(0, ${width ?? leastOf(column)}fr)`).join(' '),
    '--least-width': `${least}px`,
    '--table-width': isFixed ? `${least}px` : 'minmax(0, 1fr)',
  } as CSSProperties;
}

/**
 * About as wide as the longest word of each column's name and the longest number in its first rows, so that neither
 * "Wednesday" nor "12/31/2031" is broken: a table can scroll.
 */
function leastWidths(table: Node): number[] {
  const rows = firstRows(gridOf(table).rows);
  const widthIn = (cell: Node | null | undefined, words: RegExp, signWidth: number) => {
    const found = cell?.childAt(0)?.delta?.toPlainText().match(words) ?? [];
    const longest = Math.max(0, ...found.map((word) => word.length));
    return longest > longestKept ? 0 : Math.ceil(longest * signWidth) + paddingOfCell;
  };
  return rows[0]!.map((name, column) =>
    Math.max(
      widthIn(name, wordOfLetters, letterWidth),
      ...rows.map((cells) => widthIn(cells[column], number, digitWidth)),
    ),
  );
}

/** They tell enough of a long table. */
const firstRows = (rows: CellRows): CellRows => rows.slice(0, Math.ceil(300 / rows[0]!.length));

/** In other scripts a line ends between any two signs. */
const wordOfLetters = /[\p{Script=Latin}\p{Script=Cyrillic}\p{Script=Greek}\p{M}]+/gu;
/** A date and a time of day, too. */
const number = /\p{Nd}[\p{Nd}.,:/–-]*/gu;
const longestKept = 14;
/** Of the usual font in bold. */
const letterWidth = 11;
const digitWidth = 9.5;
const paddingOfCell = 18;

interface TableRowProps {
  table: Node;
  cells: readonly (Node | null)[];
  row: number;
}

const TableRow = memo(
  function TableRow({ table, cells, row }: TableRowProps) {
    const { renderer } = useEditorView();
    return (
      // biome-ignore lint/a11y/useFocusableInteractive: the focus stays in the text
      <div role="row" className={css.row}>
        {cells.map((cell, column) =>
          cell ? (
            renderer.build(cell)
          ) : (
            // biome-ignore lint/suspicious/noArrayIndexKey: it is nothing but its place
            <MissingCell key={column} table={table} column={column} row={row} />
          ),
        )}
      </div>
    );
  },
  (before, now) =>
    before.row === now.row &&
    before.table === now.table &&
    before.cells.length === now.cells.length &&
    before.cells.every((cell, column) => cell === now.cells[column]),
);

function TableCell({ node }: { node: Node }) {
  const { renderer } = useEditorView();
  return (
    <div role="cell" className={css.cell} style={cellGroundOf(node)}>
      {renderer.buildAll(node.children)}
    </div>
  );
}

/** The colour of its column goes over that of its row. */
const cellGroundOf = ({ attributes }: Node): CSSProperties | undefined =>
  groundOf(attributeOf(attributes, colorKeys.col)) ??
  groundOf(attributeOf(attributes, colorKeys.row)) ??
  undefined;

/** Stands where the stored table has no cell. The document gets it when somebody wants to write there. */
function MissingCell({ table, ...place }: { table: Node; column: number; row: number }) {
  const { state } = useEditorView();
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys come here from the cell beside it
    <div
      role="cell"
      className={css.cell}
      data-own-taps
      onClick={() => TableEdit.writeIn(state, table, place)}
    />
  );
}

const keysOfCells = new WeakMap<Node, number>();
let lastKey = 0;

/** A row stays the same one on the page as long as one of its cells is left. */
function rowKeys(rows: CellRows): number[] {
  const taken = new Set<number>();
  return rows.map((cells) => {
    const known = cells.map((cell) => cell && keysOfCells.get(cell)).find((key) => key && !taken.has(key));
    const key = known || ++lastKey;
    taken.add(key);
    for (const cell of cells) if (cell) keysOfCells.set(cell, key);
    return key;
  });
}
