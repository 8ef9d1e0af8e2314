import { SettableState } from '~/base/store.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { isCollapsed, type Selection, selectionEquals } from '~/editor/core/selection.ts';
import { watchSoftKeyboard } from '~/platform/soft_keyboard.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import type { ScreenGeometry } from '../geometry/screen_geometry.ts';
import { selectionExtraInfo } from './selection_extra_info.ts';
import type { SelectionService } from './selection_service.ts';

/** The finger is off the screen by then, and the selection as it shall be. */
const waitBeforeShowing = 400;
/** Longer for keys, as a selection by keys takes many presses. */
const waitForKeys = 1000;

/** Decides when the toolbar beside the selection shows, and where. */
export class FloatingToolbarService {
  /** The line of the selection that it stands beside, in the window; null while it is hidden. */
  readonly anchor = new SettableState<DOMRect | null>(null);

  readonly #state: EditorState;
  readonly #geometry: ScreenGeometry;
  readonly #selection: SelectionService;
  #editor: HTMLElement | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;
  /** The caret, when a tap has put it there and nothing has happened since. */
  #tappedCaret: Selection | null = null;

  constructor(state: EditorState, geometry: ScreenGeometry, selection: SelectionService) {
    this.#state = state;
    this.#geometry = geometry;
    this.#selection = selection;
  }

  /** Serves the editor in this element. Returns what ends that. */
  attach(editor: HTMLElement): () => void {
    this.#editor = editor;
    const scrolled = ({ target }: Event) => {
      if (!(target as Node).contains(editor)) return;
      // One that is on its way waits until the text stands still.
      if (this.#timer) {
        if (this.anchor.state) this.anchor.state = null;
        return this.#showLater();
      }
      const isAside = this.anchor.state !== null || this.#selection.isToolbarAside;
      this.hide();
      this.#selection.isToolbarAside = isAside;
    };
    // The text may be about to move, too, most of all where an iPhone's keyboard comes up behind a long press.
    const resized = () => {
      if (!this.anchor.state) return;
      this.show();
      this.#showLater();
    };
    document.addEventListener('scroll', scrolled, { capture: true, passive: true });
    window.addEventListener('resize', resized);
    const stops = [
      this.#state.selectionNotifier.subscribe((selection) => this.#follow(selection)),
      this.#selection.caretHeld.subscribe(() => this.#showLater()),
      this.#selection.toolbarToggle.subscribe(() => (this.anchor.state ? this.hide() : this.show())),
      watchSoftKeyboard(resized),
    ];
    return () => {
      document.removeEventListener('scroll', scrolled, { capture: true });
      window.removeEventListener('resize', resized);
      for (const stop of stops) stop();
      this.hide();
    };
  }

  readonly hide = (): void => {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    if (this.anchor.state) this.anchor.state = null;
    this.#selection.isToolbarAside = false;
    this.#tappedCaret = null;
  };

  #follow(selection: Selection | null): void {
    const { selectionType, selectionUpdateReason: reason, selectionExtraInfo: info } = this.#state;
    const dragMode = info?.[selectionExtraInfo.dragMode];
    // What an edit or an undo has selected, or left as it was, asks for nothing.
    const isWanted = reason !== 'transaction' && info?.[selectionExtraInfo.disableFloatingToolbar] !== true;
    const isTapped = reason === 'uiEvent' && dragMode === 'none';
    const wasShown = this.anchor.state !== null;
    const tappedBefore = this.#tappedCaret;
    this.hide();
    if (!selection || selectionType === 'block') return;
    if (isCollapsed(selection)) {
      if (isTapped) this.#tappedCaret = selection;
      if (isTapped && isWanted && !wasShown && selectionEquals(selection, tappedBefore)) this.#showLater();
    } else {
      const isHeld = dragMode === 'leftSelectionHandle' || dragMode === 'rightSelectionHandle';
      if (isWanted && !isHeld) this.#showLater();
    }
  }

  #showLater(): void {
    clearTimeout(this.#timer);
    const isByKeys =
      hasMouse() && this.#state.selectionExtraInfo?.[selectionExtraInfo.dragMode] === undefined;
    this.#timer = setTimeout(() => this.show(), isByKeys ? waitForKeys : waitBeforeShowing);
  }

  readonly show = (): void => {
    this.hide();
    const { selection } = this.#state;
    const rects = selection ? this.#geometry.selectionRects(selection) : [];
    if (!this.#editor) return;
    const sight = this.#editor.getBoundingClientRect();
    const inSight = rects
      .filter(({ top, bottom }) => bottom > Math.max(0, sight.top) && top < sight.bottom)
      .sort((a, b) => a.top - b.top);
    const [first] = inSight;
    if (!first) return;
    const bottom = Math.max(...inSight.map((rect) => rect.bottom));
    this.anchor.state = new DOMRect(first.left, first.top, first.width, bottom - first.top);
  };
}
