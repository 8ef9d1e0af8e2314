import { changedNode, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { isCollapsed, type Selection } from '~/editor/core/selection.ts';
import { scrollingParent } from '../blocks/page_drawing.ts';
import type { Point } from '../geometry/editor_geometry.ts';
import type { ScreenGeometry } from '../geometry/screen_geometry.ts';
import { selectionExtraInfo } from '../selection/selection_extra_info.ts';

/** Top-level blocks that show on the screen, by their index. */
type VisibleRange = { readonly first: number; readonly last: number };

/** The keyboard and the toolbar have come up by then. */
const waitBeforeFollowing = 250;

/** So much room is kept above and below the caret where the screen is high enough. */
export const roomAroundCaret = 75;

/** Scrolls the document, by itself or within the page that it stands in. */
export class ScrollService {
  readonly #state: EditorState;
  readonly #geometry: ScreenGeometry;
  #view: HTMLElement | null = null;
  #follow: ReturnType<typeof setTimeout> | undefined;
  /** In so many frames it looks again whether the caret shows. */
  #looks = 0;
  /** Shows another block than the caret's: one just added, being changed, or changed by an undo. */
  #showInstead: (() => void) | null = null;

  constructor(state: EditorState, geometry: ScreenGeometry) {
    this.#state = state;
    this.#geometry = geometry;
  }

  /** Serves the editor drawn in this element. Returns what ends that. */
  attach(view: HTMLElement): () => void {
    this.#view = view;
    const stay = () => this.#stay();
    view.addEventListener('wheel', stay, { passive: true });
    let undone: Node | null = null;
    const stops = [
      // This comes right before the new selection, which then scrolls to the changed block.
      this.#state.transactionStream.subscribe(({ time, transaction, applied }) => {
        const isElsewhere = time === 'after' && transaction.isReplay && !transaction.afterSelection;
        undone = isElsewhere ? changedNode(applied) : null;
      }),
      this.#state.selectionNotifier.subscribe((selection) => {
        const block = undone;
        this.#showInstead = block && (() => this.revealBlock(block));
        undone = null;
        this.#followLater(selection);
      }),
    ];
    return () => {
      for (const stop of stops) stop();
      view.removeEventListener('wheel', stay);
      this.#stay();
      this.#view = null;
    };
  }

  /** How far the document is scrolled. */
  get dy(): number {
    return this.#scroller?.scrollTop ?? 0;
  }

  get onePageHeight(): number {
    return this.#scroller?.clientHeight ?? 0;
  }

  get minScrollExtent(): number {
    return 0;
  }

  get maxScrollExtent(): number {
    const scroller = this.#scroller;
    return scroller ? scroller.scrollHeight - scroller.clientHeight : 0;
  }

  /** Null while no block is on the screen. */
  get visibleRange(): VisibleRange | null {
    return this.#geometry.blocksOnScreen();
  }

  /** Between which heights of the window the document shows, above the soft keyboard. */
  get visiblePart(): { top: number; bottom: number } {
    const viewport = window.visualViewport;
    const bottom = viewport ? viewport.offsetTop + viewport.height : window.innerHeight;
    const box = this.#scroller?.getBoundingClientRect();
    return { top: Math.max(box?.top ?? 0, 0), bottom: Math.min(box?.bottom ?? bottom, bottom) };
  }

  /** Beyond the ends it goes to the nearest one. */
  jumpTo(offset: number): void {
    this.#scroller?.scrollTo({ top: offset });
    // Nobody sees the gap where a long page isn't drawn yet.
    this.#geometry.blocksOnScreen();
  }

  /** Scrolls until the block stands at the top of the screen, or with 1 at its lower end. */
  jumpToBlock(node: Node, alignment = 0): void {
    const box = this.#geometry.frameRect(node);
    if (!box) return;
    const { top, bottom } = this.visiblePart;
    this.jumpTo(this.dy + box.top - top - alignment * (bottom - top - box.height));
  }

  /** Scrolls just so far that the block shows, or its beginning where it is higher than the screen. */
  revealBlock(node: Node): void {
    const box = this.#geometry.frameRect(node);
    if (!box) return;
    const { top, bottom } = this.visiblePart;
    if (box.top < top || box.height > bottom - top) this.jumpToBlock(node);
    else if (box.bottom > bottom) this.jumpToBlock(node, 1);
  }

  /**
   * Shows a block that somebody has just added, also while it gets its contents and with them its height. The caret may
   * stand below it, and is followed again from the next change on.
   */
  showAdded(block: Node): void {
    this.#showInstead = () => this.revealBlock(block);
    this.#lookAgain(60);
  }

  /**
   * Keeps a block on the screen in place of the caret, which may be anywhere else in the text, until the caret is
   * moved.
   */
  keepInSight(block: Node): void {
    this.#showInstead = () => {
      const box = this.#geometry.frameRect(block);
      const { top, bottom } = this.visiblePart;
      // A block that is higher than the screen may show any of its parts.
      const isLookedAt = box && box.height > bottom - top && box.top < bottom && box.bottom > top;
      if (!isLookedAt) this.revealBlock(block);
    };
  }

  /** Scrolls just so far that the selection's moving end shows, with some room around it. */
  revealSelection(): void {
    if (this.#showInstead) {
      this.#showInstead();
      return;
    }
    const { selection, selectionUpdateReason: reason, selectionExtraInfo: info } = this.#state;
    // These select what may well be out of sight, and people go on reading where they are.
    if (reason === 'selectAll' || reason === 'searchHighlight') return;
    const dragMode = info?.[selectionExtraInfo.dragMode];
    const isHeld = dragMode !== undefined && dragMode !== 'none';
    // Under a finger that drags, the text moves only at the screen's edge.
    const caret = selection && !isHeld && this.#geometry.caretRect(selection.end);
    if (!caret) return;
    const { top, bottom } = this.visiblePart;
    const isInSight = (box: DOMRect | null) => box && box.top >= top && box.bottom <= bottom;
    // What a finger has just selected stays where it is as long as one of its ends shows.
    if (dragMode !== undefined && !isCollapsed(selection)) {
      if (isInSight(caret) || isInSight(this.#geometry.caretRect(selection.start))) return;
    }
    const middle = (caret.top + caret.bottom) / 2;
    const room = Math.max(0, Math.min(roomAroundCaret, (bottom - top) / 2));
    if (middle - room < top) this.jumpTo(this.dy + middle - room - top);
    else if (middle + room > bottom) this.jumpTo(this.dy + middle + room - bottom);
  }

  /** Scrolls on by a step when something is dragged to the edge of the screen. Whether there was a way to go. */
  scrollAtEdge({ x, y }: Point): boolean {
    const { top, bottom } = this.visiblePart;
    const before = this.dy;
    const step = stepAtEdge(y, top + 40, bottom - 40);
    if (step !== 0) this.jumpTo(before + step);
    return this.#scrollAside(x) || this.dy !== before;
  }

  /** A wide table comes along, too. */
  #scrollAside(x: number): boolean {
    const { selection } = this.#state;
    const view = selection && this.#geometry.sidewaysView(selection.end.path);
    if (!view) return false;
    const { left, right } = view.getBoundingClientRect();
    const before = view.scrollLeft;
    const step = stepAtEdge(x, left + 24, right - 24);
    if (step !== 0) view.scrollBy({ left: step });
    return view.scrollLeft !== before;
  }

  get #scroller(): HTMLElement | null {
    return this.#view && (scrollingParent(this.#view) ?? document.documentElement);
  }

  /** Not restarted by the next change: the caret stays in sight of those who write without pause. */
  #followLater(selection: Selection | null): void {
    if (!selection) return;
    this.#follow ??= setTimeout(() => {
      this.#follow = undefined;
      const before = this.dy;
      this.revealSelection();
      if (this.dy !== before) this.#lookAgain();
    }, waitBeforeFollowing);
  }

  /** Whoever turns the wheel right after a click or a key looks elsewhere: the text doesn't jump back to the caret. */
  #stay(): void {
    clearTimeout(this.#follow);
    this.#follow = undefined;
    this.#looks = 0;
  }

  /** What has come into sight is laid out in the next frames, and may be higher than it was guessed to be. */
  #lookAgain(frames = 3): void {
    const isLooking = this.#looks > 0;
    this.#looks = Math.max(this.#looks, frames);
    if (!isLooking) this.#look();
  }

  #look(): void {
    requestAnimationFrame(() =>
      setTimeout(() => {
        if (this.#looks === 0) return;
        this.revealSelection();
        this.#looks -= 1;
        if (this.#looks > 0) this.#look();
      }),
    );
  }
}

/** How far to scroll for a point beyond one of the two edges: slow near the text, fast far out. */
function stepAtEdge(at: number, from: number, to: number): number {
  const beyond = at < from ? at - from : Math.max(0, at - to);
  return Math.sign(beyond) * Math.ceil(Math.min(Math.abs(beyond), 80) / 4);
}
