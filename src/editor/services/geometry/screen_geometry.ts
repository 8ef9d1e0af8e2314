import { flushSync } from 'react-dom';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { lastWithin, nextBeyond, nodesBetween } from '~/editor/core/node_iterator.ts';
import type { Path } from '~/editor/core/path.ts';
import { cellsAround, selectedNodes } from '~/editor/core/selected_nodes.ts';
import { isCollapsed, type Position, type Selection } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import type { BlockContent, DrawnBlocks } from '../blocks/drawn_blocks.ts';
import { layOutAround } from '../blocks/page_drawing.ts';
import type { TextDirection } from '../blocks/text_direction.ts';
import type { EditorGeometry, Point } from './editor_geometry.ts';
import { TextLayout } from './text_layout.ts';

interface SelectedPart {
  readonly box: DOMRect;
  readonly isText: boolean;
}

/** Reads the geometry from the elements on the screen. */
export class ScreenGeometry implements EditorGeometry {
  readonly #state: EditorState;
  readonly #drawn: DrawnBlocks;

  constructor(state: EditorState, drawn: DrawnBlocks) {
    this.#state = state;
    this.#drawn = drawn;
  }

  caretRect(position: Position): DOMRect | null {
    const { selection, selectionUpdateReason } = this.#state;
    const node = this.#state.getNodeAtPath(position.path);
    const content = node && this.#contentOf(node);
    if (!content) return null;
    const isOwn = position === selection?.start || position === selection?.end;
    return content.isText
      ? layoutOf(content).caretBox(position.offset, {
          isAtLineEnd: lineEnds.has(position),
          isWritten: selectionUpdateReason === 'transaction' && isOwn,
        })
      : content.element.getBoundingClientRect();
  }

  positionAt(point: Point): Position | null {
    drawPendingEdits();
    const { root } = this.#state.document;
    const touched = document
      .elementsFromPoint(point.x, point.y)
      .map((element) => this.#drawn.nodeAt(element));
    return this.#positionIn(touched.find((node) => node?.root === root) ?? root, point);
  }

  selectionRects(selection: Selection): DOMRect[] {
    if (isCollapsed(selection)) return [this.caretRect(selection.start)].filter((rect) => rect !== null);
    return this.selectedParts(selection).map(({ box }) => box);
  }

  /** The same for a selection that isn't a caret, with what each box holds: words, or a whole block without text. */
  selectedParts(selection: Selection): SelectedPart[] {
    drawPendingEdits();
    const { start, end } = normalized(this.#state, selection);
    const visible = this.blocksOnScreen(window.innerHeight);
    const startNode = this.#state.getNodeAtPath(start.path);
    const endNode = this.#state.getNodeAtPath(end.path);
    if (!visible || !startNode || !endNode || end.path[0]! < visible.first) return [];
    const root = this.#state.document.root;
    const first = start.path[0]! < visible.first ? root.childAt(visible.first)! : startNode;
    const parts: SelectedPart[] = [];
    const isNear = this.#nearCells(-window.innerHeight, 2 * window.innerHeight);
    for (const node of selectedNodes(this.#state.blockTypes, first, endNode)) {
      if (node.parent === root && node.index > visible.last) break;
      if (!isNear(node)) continue;
      const content = this.#drawn.contentOf(node);
      if (!content) continue;
      if (!content.isText) parts.push({ box: content.element.getBoundingClientRect(), isText: false });
      else {
        const from = node === startNode ? start.offset : 0;
        const to = node === endNode ? end.offset : Number.POSITIVE_INFINITY;
        parts.push(
          ...layoutOf(content)
            .boxes(from, to)
            .map((box) => ({ box, isText: true })),
        );
      }
    }
    return parts;
  }

  lineAround({ path, offset }: Position): Selection | null {
    const node = this.#state.getNodeAtPath(path);
    const content = node && this.#contentOf(node);
    if (!content?.isText) return null;
    const line = layoutOf(content).lineAt(offset);
    return { start: { path, offset: line.start }, end: { path, offset: line.end } };
  }

  edgeOfLine(position: Position, edge: 'start' | 'end'): Position | null {
    const { path, offset } = position;
    const node = this.#state.getNodeAtPath(path);
    const content = node && this.#contentOf(node);
    if (!content?.isText) return null;
    const layout = layoutOf(content);
    const line = layout.lineAt(offset, lineEnds.has(position));
    if (edge === 'start') return { path, offset: line.start };
    const end = layout.endOf(line);
    const place = { path, offset: end.offset };
    if (end.isAtLineEnd) lineEnds.add(place);
    return place;
  }

  besideLine(position: Position, direction: 'up' | 'down', column?: number): Position | null {
    const { path, offset } = position;
    const node = this.#state.getNodeAtPath(path);
    const content = node && this.#contentOf(node);
    if (!content) return null;
    const x = column ?? this.caretRect(position)!.left;
    if (content.isText) {
      const layout = layoutOf(content);
      const line = layout.lineAt(offset, lineEnds.has(position));
      const y = direction === 'up' ? line.top - 1 : line.bottom + 1;
      if (direction === 'up' ? line.start > 0 : !line.isLast)
        return { path, offset: layout.offsetAt({ x, y }) };
    }
    for (let beside = this.#step(node, direction, x); beside; beside = this.#step(beside, direction, x)) {
      const place = this.placeInLine(beside, direction === 'up' ? 'last' : 'first', x);
      if (place) return place;
    }
    return null;
  }

  /** The next or previous node; from a cell the one above or below it, and into a table the one nearest to `x`. */
  #step(node: Node, direction: 'up' | 'down', x: number): Node | null {
    return this.#goOn(node, step(node, direction), direction, x);
  }

  #goOn(node: Node, next: Node | null, direction: 'up' | 'down', x: number): Node | null {
    const { blockTypes } = this.#state;
    const from = blockTypes.cellOf(node);
    const around = next ? cellsAround(blockTypes, next) : [];
    if (from === (around[0] ?? null)) return next;
    // A cell may hold another table.
    const entered = from ? around[around.indexOf(from) - 1] : around.at(-1);
    const table = (entered ?? from)!.parent!;
    const rows = blockTypes.named(table.type)!.grid!.rowsOf(table);
    const inOrder = direction === 'down' ? rows : rows.toReversed();
    const row = entered ? 0 : inOrder.findIndex((cells) => cells.includes(from)) + 1;
    const column = entered ? -1 : inOrder[row - 1]!.indexOf(from);
    for (const cells of inOrder.slice(row)) {
      const cell = entered ? this.#nearestTo(x, cells) : cells[column];
      const block = cell?.childAt(0);
      if (cell && block) return direction === 'down' ? block : lastWithin(cell);
    }
    return direction === 'down' ? this.#goOn(table, nextBeyond(table), direction, x) : table;
  }

  #nearestTo(x: number, nodes: readonly (Node | null)[]): Node | null {
    let nearest: Node | null = null;
    let distance = Number.POSITIVE_INFINITY;
    for (const node of nodes) {
      const frame = node && this.frameRect(node);
      const away = frame ? beyond(x, frame.left, frame.right) : distance;
      if (away < distance) [nearest, distance] = [node, away];
    }
    return nearest;
  }

  placeInLine(node: Node, line: 'first' | 'last', x: number): Position | null {
    const content = this.#contentOf(node);
    if (!content) return null;
    const y = line === 'last' ? Number.POSITIVE_INFINITY : Number.NEGATIVE_INFINITY;
    return { path: node.path, offset: content.isText ? layoutOf(content).offsetAt({ x, y }) : 0 };
  }

  textDirection(node: Node): TextDirection {
    return this.#contentOf(node)?.direction ?? 'ltr';
  }

  /** The whole block with its children; null when it isn't on the page. */
  frameRect(node: Node): DOMRect | null {
    this.#contentOf(node);
    return this.#drawn.frameOf(node)?.getBoundingClientRect() ?? null;
  }

  /** The top-level blocks on the screen, and within `margin` around it; null when there are none. */
  blocksOnScreen(margin = 0): { first: number; last: number } | null {
    const near = this.#childrenBetween(this.#state.document.root, -margin, window.innerHeight + margin);
    return near.length > 0 ? { first: near[0]!.index, last: near.at(-1)!.index } : null;
  }

  /** The elements of the blocks at this height of the window, and within `margin` around it. */
  framesNear(y: number, margin: number): HTMLElement[] {
    const [top, bottom] = [y - margin, y + margin];
    return this.#childrenBetween(this.#state.document.root, top, bottom)
      .flatMap((node) =>
        this.#state.blockTypes.named(node.type)?.grid ? this.#childrenBetween(node, top, bottom) : node,
      )
      .flatMap((node) => this.#drawn.frameOf(node) ?? []);
  }

  /** Scrolls what scrolls sideways around a place, such as a wide table, just so far that the place shows. */
  revealSideways({ path, offset }: Position): void {
    const view = this.sidewaysView(path);
    if (!view) return;
    const node = this.#state.getNodeAtPath(path)!;
    const box = view.getBoundingClientRect();
    const all = view.firstElementChild!.getBoundingClientRect();
    const whole = this.frameRect(this.#state.blockTypes.cellOf(node) ?? node);
    const shown = whole && whole.width < box.width - 2 * edgeWidth ? whole : this.caretRect({ path, offset });
    if (!shown) return;
    // What stands at the very edge, such as a button, comes along.
    const roomUpTo = (rest: number) => (rest < edgeWidth ? rest : roomBeside);
    const left = shown.left - roomUpTo(shown.left - all.left);
    const right = shown.right + roomUpTo(all.right - shown.right);
    const beyond = left < box.left ? left - box.left : Math.max(0, right - box.right);
    if (beyond !== 0) view.scrollBy({ left: beyond });
  }

  /**
   * The box of all cells of the table in which a block stands, as far as they aren't scrolled aside; null outside of
   * tables.
   */
  cellsAround(path: Path): DOMRect | null {
    const node = this.#state.getNodeAtPath(path);
    const cell = node && this.#state.blockTypes.cellOf(node);
    const cells = cell && this.#drawn.frameOf(cell)?.closest('[role="table"]')?.getBoundingClientRect();
    const table = cell && this.frameRect(cell.parent!);
    if (!cells || !table) return null;
    const left = Math.max(cells.left, table.left);
    return new DOMRect(left, cells.top, Math.min(cells.right, table.right) - left, cells.height);
  }

  /** What scrolls sideways around a block, such as a wide table. */
  sidewaysView(path: Path): Element | null {
    const node = this.#state.getNodeAtPath(path);
    return (node && this.#contentOf(node)?.element.closest('[data-scrolls-sideways]')) ?? null;
  }

  /** Tells of the nodes in a table whether they are between two heights of the window. */
  #nearCells(top: number, bottom: number): (node: Node) => boolean {
    const near = new Map<Node, ReadonlySet<Node>>();
    return (node) => {
      const cell = this.#state.blockTypes.cellOf(node);
      if (!cell) return true;
      const table = cell.parent!;
      if (!near.has(table)) near.set(table, new Set(this.#drawn.childrenNear(table, top, bottom)));
      return near.get(table)!.has(cell);
    };
  }

  #childrenBetween(parent: Node, top: number, bottom: number): Node[] {
    return this.#drawn.childrenNear(parent, top, bottom).filter((node) => {
      this.#drawn.drawNow(node);
      const frame = this.#drawn.frameOf(node)?.getBoundingClientRect();
      return frame && frame.bottom > top && frame.top < bottom;
    });
  }

  /** The place nearest to the point in the node or in what it contains. */
  #positionIn(node: Node, point: Point): Position | null {
    const content = this.#drawn.contentOf(node);
    let nearest: Node | null = null;
    let distance = Number.POSITIVE_INFINITY;
    for (const child of this.#drawn.childrenNear(node, point.y, point.y)) {
      const frame = this.#drawn.frameOf(child)?.getBoundingClientRect();
      // Above its first child a block has its own text.
      if (!frame || (content && frame.top > point.y)) continue;
      const away = beyond(point.y, frame.top, frame.bottom) + beyond(point.x, frame.left, frame.right);
      if (away < distance) [nearest, distance] = [child, away];
    }
    if (nearest) return this.#positionIn(nearest, point);
    return content && { path: node.path, offset: content.isText ? layoutOf(content).offsetAt(point) : 0 };
  }

  #contentOf(node: Node): BlockContent | null {
    drawPendingEdits();
    this.#drawn.drawNow(node);
    const frame = this.#drawn.frameOf(node);
    if (frame) layOutAround(frame);
    return this.#drawn.contentOf(node);
  }
}

/** What is scrolled into sight keeps as much room beside it as a page's text. */
const roomBeside = 20;
const edgeWidth = 60;

/**
 * Places at the end of a line that is broken between two letters. The next line begins with the same offset, and any
 * other `Position` with it is on that line.
 */
const lineEnds = new WeakSet<Position>();

const layoutOf = ({ element, direction }: BlockContent) => new TextLayout(element, direction);

/** Edits of this very moment reach the screen first, so that nobody measures an old text. */
const drawPendingEdits = () => flushSync(() => {});

const beyond = (value: number, from: number, to: number) => Math.max(from - value, value - to, 0);

/** The next or previous node in reading order. */
function step(node: Node, direction: 'up' | 'down'): Node | null {
  if (direction === 'up') return node.previous ? lastWithin(node.previous) : node.parent;
  const [, next] = nodesBetween(node);
  return next ?? null;
}
