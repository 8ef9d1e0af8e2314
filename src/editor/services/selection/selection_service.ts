import { Broadcast } from '~/base/broadcast.ts';
import { SettableState } from '~/base/store.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { MobileSelectionDragMode } from '~/editor/core/enumerations.ts';
import { boundaryAfter, boundaryBefore } from '~/editor/core/graphemes.ts';
import { pathEquals } from '~/editor/core/path.ts';
import {
  collapsedAt,
  isCollapsed,
  type Position,
  type Selection,
  selectionEquals,
} from '~/editor/core/selection.ts';
import { isBackward, isForward, normalized } from '~/editor/core/selection_order.ts';
import { cellOf } from '../blocks/block_rules.ts';
import { wholeBlock, wordTouching } from '../geometry/block_edges.ts';
import type { Point } from '../geometry/editor_geometry.ts';
import type { ScreenGeometry } from '../geometry/screen_geometry.ts';
import { selectionExtraInfo } from './selection_extra_info.ts';

/** What a finger holds while it drags. */
interface Drag {
  readonly mode: Exclude<MobileSelectionDragMode, 'none'>;
  /** What was selected when it took hold. */
  readonly from: Selection;
  /** What it has selected last. */
  to: Selection;
}

/** Turns what fingers and mice do to the text into selections. */
export class SelectionService {
  /** Where a finger drags a handle at the moment, in the window. */
  readonly dragPoint = new SettableState<Point | null>(null);
  /**
   * The caret as it is drawn, from the document's top left, one line high; null without a caret. It
   * moves in the very frame that shows a change.
   */
  readonly caret = new SettableState<DOMRectReadOnly | null>(null);
  /** The word that the keyboard is still composing. */
  readonly composedWord = new SettableState<Selection | null>(null);
  /** Whether the last gesture was a finger's: only fingers need handles. */
  isTouched = false;
  /** Shows or hides the toolbar: at a long press on what is selected, or a tap on the caret's handle. */
  readonly toolbarToggle = new Broadcast<void>();
  /**
   * Whether a tap on what is selected brings back the toolbar, which scrolling has put away. Any other tap there ends the
   * selection: the next letter would replace all of it.
   */
  isToolbarAside = false;
  /** Shows the toolbar, to paste there: at a long press where there is no word to select. */
  readonly caretHeld = new Broadcast<void>();

  readonly #state: EditorState;
  readonly #geometry: ScreenGeometry;
  #drag: Drag | null = null;

  constructor(state: EditorState, geometry: ScreenGeometry) {
    this.#state = state;
    this.#geometry = geometry;
  }

  get dragMode(): MobileSelectionDragMode {
    return this.#drag?.mode ?? 'none';
  }

  get current(): Selection | null {
    return this.#state.selection;
  }

  /** Selects as a user's gesture does. */
  updateSelection(selection: Selection | null): void {
    void this.#state.updateSelectionWithReason(selection, {
      reason: 'uiEvent',
      extraInfo: {
        [selectionExtraInfo.dragMode]: this.dragMode,
        [selectionExtraInfo.doNotAttachTextService]: this.dragMode === 'cursor',
      },
    });
  }

  isSelectedAt({ x, y }: Point): boolean {
    const { selection } = this.#state;
    if (!selection || isCollapsed(selection)) return false;
    return this.#geometry
      .selectionRects(selection)
      .some(({ left, right, top, bottom }) => left <= x && x < right && top <= y && y < bottom);
  }

  /** The same, also between selected lines and beside short ones, where a mouse press counts as on the selection. */
  isAmongSelected(point: Point): boolean {
    const { selection } = this.#state;
    if (this.isSelectedAt(point)) return true;
    const place = selection && !isCollapsed(selection) && this.#geometry.positionAt(point);
    if (!place) return false;
    const { start, end } = normalized(this.#state, selection);
    const node = this.#state.getNodeAtPath(place.path)!;
    // In a table what lies between the two ends isn't all selected.
    if (!this.#state.getNodesInSelection(selection).includes(node)) return false;
    const isBehindStart = !pathEquals(place.path, start.path) || place.offset > start.offset;
    return isBehindStart && (!pathEquals(place.path, end.path) || place.offset < end.offset);
  }

  caretAt(point: Point): Selection | null {
    const position = this.#geometry.positionAt(point);
    return position && collapsedAt(position);
  }

  wordAt(point: Point): Selection | null {
    const position = this.#geometry.positionAt(point);
    const node = position && this.#state.getNodeAtPath(position.path);
    return node ? wordTouching(node, this.#signAt(point, position) ?? position.offset) : null;
  }

  /** What a long press there selects: the word beneath the point; beside a line, and on blanks, only the caret. */
  heldAt(point: Point): Selection | null {
    const word = this.wordAt(point);
    const isOnWord = word && !this.#isBesideLine(point) && !this.#isBlank(word);
    return isOnWord ? word : this.caretAt(point);
  }

  blockAt(point: Point): Selection | null {
    const position = this.#geometry.positionAt(point);
    const node = position && this.#state.getNodeAtPath(position.path);
    return node ? wholeBlock(node) : null;
  }

  /** What was selected first, and on from there to the point. */
  reaching(anchor: Selection, point: Point): Selection {
    const to = this.#geometry.positionAt(point);
    if (!to) return anchor;
    const { start, end } = normalized(this.#state, this.#withFirstCell(anchor, to));
    if (isBackward(this.#state, { start, end: to })) return { start: this.#behind(end), end: to };
    return isForward(this.#state, { start: end, end: to }) ? { start, end: this.#behind(to) } : anchor;
  }

  /** What was selected first, and on from there to the end of another word or block. */
  joined(anchor: Selection, unit: Selection): Selection {
    return isForward(this.#state, { start: unit.start, end: anchor.start })
      ? { start: anchor.end, end: unit.start }
      : { start: anchor.start, end: unit.end };
  }

  /** Selects from where the selection began to the point, as a click with Shift does. */
  stretchTo(point: Point): void {
    const { current } = this;
    if (current) this.updateSelection(this.reaching(collapsedAt(current.start), point));
  }

  startDrag(mode: Drag['mode']): void {
    const { selection } = this.#state;
    this.#drag = selection && { mode, from: normalized(this.#state, selection), to: selection };
  }

  /** Moves what is held to the point. Whether the selection is another one now. */
  drag(point: Point): boolean {
    // Somebody has written meanwhile: what was selected is gone, and the drag goes on from the caret.
    if (this.#drag && !selectionEquals(this.#drag.to, this.#state.selection)) this.startDrag(this.#drag.mode);
    this.dragPoint.state = this.#drag && point;
    if (!this.#drag) return false;
    const { mode, from, to } = this.#drag;
    // The end that isn't held stays. Dragged past it, the handles change sides.
    const fixed = collapsedAt(mode === 'leftSelectionHandle' ? from.end : from.start);
    const selection =
      mode === 'cursor' ? this.#textAt(point) : normalized(this.#state, this.reaching(fixed, point));
    if (!selection || selectionEquals(selection, to)) return false;
    this.#drag.to = selection;
    this.updateSelection(selection);
    return true;
  }

  endDrag(): void {
    if (!this.#drag) return;
    this.#drag = null;
    this.dragPoint.state = null;
    void this.#state.updateSelectionWithReason(this.#state.selection, {
      reason: 'uiEvent',
      extraInfo: {
        [selectionExtraInfo.dragMode]: 'none',
        [selectionExtraInfo.doNotAttachTextService]: false,
      },
    });
  }

  /** Where the letter or sign beneath the point begins, if it isn't a blank. The nearest place for a caret may be behind it. */
  #signAt({ x }: Point, { path, offset }: Position): number | undefined {
    const text = this.#state.getNodeAtPath(path)?.delta?.toPlainText() ?? '';
    return [boundaryBefore(text, offset), offset].find((start) => {
      const end = boundaryAfter(text, start);
      if (text.slice(start, end).trim() === '') return false;
      const boxes = this.#geometry.selectionRects({
        start: { path, offset: start },
        end: { path, offset: end },
      });
      return boxes.some(({ left, right }) => left <= x && x < right);
    });
  }

  #isBesideLine(point: Point): boolean {
    const position = this.#geometry.positionAt(point);
    const start = position && this.#geometry.edgeOfLine(position, 'start');
    const end = position && this.#geometry.edgeOfLine(position, 'end');
    if (!start || !end) return false;
    const letters = this.#geometry.selectionRects({ start, end });
    return letters.every(({ right }) => right <= point.x) || letters.every(({ left }) => point.x < left);
  }

  #isBlank({ start, end }: Selection): boolean {
    const text = this.#state.getNodeAtPath(start.path)?.delta?.toPlainText();
    return text !== undefined && text.slice(start.offset, end.offset).trim() === '';
  }

  /** A caret that is dragged passes over what has no text: it would have no handle there to go on by. */
  #textAt(point: Point): Selection | null {
    const caret = this.caretAt(point);
    return caret && this.#state.getNodeAtPath(caret.start.path)?.delta ? caret : null;
  }

  /** A caret beside a cell's words stands for them as soon as another cell of the table is reached. */
  #withFirstCell(anchor: Selection, to: Position): Selection {
    const [node, other] = [anchor.start, to].map(({ path }) => this.#state.getNodeAtPath(path));
    if (!node || !other || !isCollapsed(anchor)) return anchor;
    const [cell, reached] = [cellOf(this.#state, node), cellOf(this.#state, other)];
    const isLeft = cell !== reached && cell?.parent === reached?.parent;
    const words = wholeBlock(node);
    const isBeside = [words.start, words.end].some(({ offset }) => offset === anchor.start.offset);
    return isLeft && isBeside ? words : anchor;
  }

  /** A block without text is selected as soon as a selection comes into it. */
  #behind(position: Position): Position {
    const node = this.#state.getNodeAtPath(position.path);
    return node?.delta ? position : { ...position, offset: 1 };
  }
}
