import { type KeyboardEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { services } from '~/base/services.ts';
import { isBrowsersKey } from '~/platform/is_browsers_key.ts';
import { DropArea } from '~/ui_kit/drag/drop_area.tsx';
import { inReadingOrder } from '~/ui_kit/elements/is_reversed.ts';
import { useSight } from '~/ui_kit/long_list/use_sight.ts';
import { expandedViewsKey } from '~/workspace/tree/expanded_views.ts';
import { type TreeRow, useTreeRows } from '~/workspace/tree/tree_rows.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { EndOfTree } from './end_of_tree.tsx';
import { NoPagesInside } from './no_pages_inside.tsx';
import css from './page_tree.module.css';
import { PageTreeItem } from './page_tree_item.tsx';
import type { MobilePaneActionType } from './pane_actions.ts';
import { useRowShape } from './use_row_shape.ts';

interface PageTreeProps {
  rootIds: readonly string[];
  /** What a screen reader calls the tree. */
  label: string;
  indent: number;
  isDraggable?: boolean;
  actions: readonly MobilePaneActionType[];
}

/** Pages, and all that stands open below them. Only what is on screen is drawn, however many there are. */
export function PageTree({ rootIds, label, indent, isDraggable = false, actions }: PageTreeProps) {
  const rows = useTreeRows(rootIds);
  const lines = useMemo(() => linesOf(rows), [rows]);
  const list = useRef<HTMLDivElement>(null);
  const shape = useRowShape();
  // Some rows more than are in sight, and several at a time.
  const pace = { spare: 8 * shape.height, step: 4 * shape.height };
  const { y: sight } = useSight(list, { y: pace });
  const first = Math.min(Math.max(0, Math.floor(sight.from / shape.height)), lines.length);
  const end = Math.min(Math.ceil(sight.to / shape.height), lines.length);
  const [tabStop, setTabStop] = useState<string>();
  const [held, setHeld] = useState<string>();
  const [chosen, setChosen] = useState<string>();
  const lineOf = (key: string | undefined) =>
    key === undefined ? -1 : lines.findIndex(({ row, isHint }) => !isHint && row.key === key);
  const tabLine = lineOf(tabStop);
  // A page that its open sheet has moved into another one has another key by now.
  const moved = rows.find(({ viewId }) => chosen?.endsWith(`/${viewId}`));
  const chosenLine = lineOf(rows.some(({ key }) => key === chosen) ? chosen : moved?.key);

  const focus = (line: number) => {
    const next = lines[line];
    if (!next) return;
    flushSync(() => setTabStop(next.row.key));
    list.current?.querySelector<HTMLElement>(`[data-line="${line}"]`)?.focus();
  };
  const hasFocus = useRef(false);
  const linesBefore = useRef(lines);
  useLayoutEffect(() => {
    const before = linesBefore.current;
    linesBefore.current = lines;
    if (!hasFocus.current || tabLine >= 0 || document.activeElement !== document.body) return;
    // The row that had it is gone: the one that has taken its place is the next.
    const gone = before.findIndex(({ row }) => row.key === tabStop);
    const neighbor =
      lines[gone] && !lines[gone].isHint ? gone : next(lines, Math.min(gone, lines.length), -1);
    list.current?.querySelector<HTMLElement>(`[data-line="${neighbor}"]`)?.focus({ preventScroll: true });
  });
  const walk = (event: KeyboardEvent) => {
    const element = event.target as HTMLElement;
    const line = Number(element.dataset.line);
    // The buttons inside a row keep their keys, and a lifted page goes its own way.
    if (Number.isNaN(line) || held !== undefined || event.defaultPrevented || isBrowsersKey(event)) return;
    const step = steps[inReadingOrder(event.key)];
    if (event.key === 'Enter') element.click();
    else if (step) step(lines, line, focus);
    else return;
    event.preventDefault();
  };

  const { childIds } = services.get(viewCacheKey);
  const drawn = new Set(Array.from({ length: end - first }, (_, index) => first + index));
  // What has the focus, an open sheet or a finger on it stays, however far it is scrolled away.
  for (const line of [tabLine, lineOf(held), chosenLine]) if (line >= 0) drawn.add(line);
  const tree = (
    <div
      ref={list}
      role="tree"
      aria-label={label}
      className={css.tree}
      style={{ blockSize: lines.length * shape.height, '--row-height': `${shape.height}px` } as object}
      onKeyDown={walk}
      onFocus={({ target }) => {
        hasFocus.current = true;
        const line = target.closest<HTMLElement>('[data-line]')?.dataset.line;
        if (line !== undefined) setTabStop(lines[Number(line)]?.row.key);
      }}
      onBlur={() => {
        hasFocus.current = false;
      }}
    >
      {[...drawn].map((line) => {
        const { row, isHint } = lines[line]!;
        const common = { row, line, indent, shape, isDraggable };
        if (isHint) return <NoPagesInside key={`${row.key} hint`} {...common} />;
        const siblings = (row.parentId ? childIds(row.parentId) : rootIds) ?? [];
        return (
          <PageTreeItem
            key={row.key}
            {...common}
            place={siblings.indexOf(row.viewId) + 1}
            siblings={siblings.length}
            actions={actions}
            isTabStop={tabLine < 0 ? line === 0 : line === tabLine}
            isChosen={line === chosenLine}
            onChosen={setChosen}
            onHeld={setHeld}
          />
        );
      })}
    </div>
  );
  if (!isDraggable) return tree;
  return (
    <DropArea>
      {tree}
      <EndOfTree rootIds={rootIds} />
    </DropArea>
  );
}

interface Line {
  readonly row: TreeRow;
  /** Says that the page above has none inside. */
  readonly isHint: boolean;
}

const linesOf = (rows: readonly TreeRow[]): Line[] =>
  rows.flatMap((row) =>
    row.isExpanded && !row.hasChildren
      ? [
          { row, isHint: false },
          { row, isHint: true },
        ]
      : { row, isHint: false },
  );

type Step = (lines: readonly Line[], line: number, focus: (line: number) => void) => void;

const next = (lines: readonly Line[], line: number, by: 1 | -1): number => {
  let found = line + by;
  while (lines[found]?.isHint) found += by;
  return found;
};

const setExpanded = (row: TreeRow, isExpanded: boolean) =>
  void services.get(expandedViewsKey).setExpanded(row.viewId, isExpanded);

/** What the arrow keys do in a tree that is read from left to right. */
const steps: Readonly<Record<string, Step>> = {
  ArrowDown: (lines, line, focus) => focus(next(lines, line, 1)),
  ArrowUp: (lines, line, focus) => focus(next(lines, line, -1)),
  Home: (_lines, _line, focus) => focus(0),
  End: (lines, _line, focus) => focus(next(lines, lines.length, -1)),
  ArrowRight: (lines, line, focus) => {
    const { row } = lines[line]!;
    if (row.isExpanded) focus(next(lines, line, 1));
    else if (!row.isNestedDatabase) setExpanded(row, true);
  },
  ArrowLeft: (lines, line, focus) => {
    const { row } = lines[line]!;
    if (row.isExpanded) setExpanded(row, false);
    else focus(lines.findLastIndex((above, index) => index < line && above.row.level < row.level));
  },
};
