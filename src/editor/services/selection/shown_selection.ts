import type { EditorState } from '~/editor/core/editor_state.ts';
import { isCollapsed, type Position, type Selection } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import type { ScreenGeometry } from '../geometry/screen_geometry.ts';

/** Where one end of the selection is held. */
export interface HeldEnd {
  readonly caret: DOMRect;
  /** The cells among which it stands. Beside them are the buttons of their table. */
  readonly cells: DOMRect | null;
}

/** What is drawn of the selection. All boxes count from the document's top left. */
interface ShownSelection {
  readonly caret: DOMRect | null;
  /** The words that a selection covers. */
  readonly areas: readonly DOMRect[];
  /** The blocks without text that it covers, or that the caret stands at. */
  readonly rings: readonly DOMRect[];
  /** A whole block that is selected as one thing. */
  readonly block: DOMRect | null;
  /** Null where they are far from the screen. */
  readonly start: HeldEnd | null;
  readonly end: HeldEnd | null;
  /** The word that the keyboard is still composing. */
  readonly composedWord: readonly DOMRect[];
}

export const nothingShown: ShownSelection = {
  caret: null,
  areas: [],
  rings: [],
  block: null,
  start: null,
  end: null,
  composedWord: [],
};

export function measureSelection(
  state: EditorState,
  geometry: ScreenGeometry,
  composed: Selection | null,
  origin: DOMRect,
): ShownSelection {
  const { selection } = state;
  const placed = (box: DOMRect | null) =>
    box && new DOMRect(box.left - origin.left, box.top - origin.top, box.width, box.height);
  const heldAt = (position: Position, caret = placed(geometry.caretRect(position))): HeldEnd | null =>
    caret && { caret, cells: placed(geometry.cellsAround(position.path)) };
  const partsOf = (stretch: Selection) =>
    geometry.selectedParts(stretch).map(({ box, isText }) => ({ box: placed(box)!, isText }));
  const boxesOf = (parts: ReturnType<typeof partsOf>) => parts.map(({ box }) => box);
  const shown = composed ? { ...nothingShown, composedWord: boxesOf(partsOf(composed)) } : nothingShown;
  if (!selection) return shown;
  const { start, end } = normalized(state, selection);
  if (state.selectionType === 'block') {
    const node = state.getNodeAtPath(start.path);
    return { ...shown, block: node && placed(geometry.frameRect(node)) };
  }
  if (isCollapsed(selection)) {
    const caret = placed(geometry.caretRect(start));
    return caret && caret.width > 0
      ? { ...shown, rings: [caret] }
      : { ...shown, caret, start: caret && heldAt(start, caret), end: caret && heldAt(end, caret) };
  }
  const near = geometry.blocksOnScreen(window.innerHeight);
  const isNear = ([index = 0]: readonly number[]) => near && index >= near.first && index <= near.last;
  const parts = partsOf(selection);
  return {
    ...shown,
    areas: boxesOf(parts.filter(({ isText }) => isText)),
    rings: boxesOf(parts.filter(({ isText }) => !isText)),
    start: isNear(start.path) ? heldAt(start) : null,
    end: isNear(end.path) ? heldAt(end) : null,
  };
}
