import type { EditorState } from '~/editor/core/editor_state.ts';
import { isCollapsed, normalized, type Selection } from '~/editor/core/selection.ts';
import type { ScreenGeometry } from '../geometry/screen_geometry.ts';

/** What is drawn of the selection. All boxes count from the document's top left. */
interface ShownSelection {
  readonly caret: DOMRect | null;
  /** What a selection covers, or the block without text that the caret stands at. */
  readonly areas: readonly DOMRect[];
  /** A whole block that is selected as one thing. */
  readonly block: DOMRect | null;
  /** The carets of a selection's two ends; null where they are far from the screen. */
  readonly start: DOMRect | null;
  readonly end: DOMRect | null;
  /** The word that the keyboard is still composing. */
  readonly composedWord: readonly DOMRect[];
}

export const nothingShown: ShownSelection = {
  caret: null,
  areas: [],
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
  const areasOf = (stretch: Selection) => geometry.selectionRects(stretch).map((box) => placed(box)!);
  const shown = composed ? { ...nothingShown, composedWord: areasOf(composed) } : nothingShown;
  if (!selection) return shown;
  const { start, end } = normalized(selection);
  if (state.selectionType === 'block') {
    const node = state.getNodeAtPath(start.path);
    return { ...shown, block: node && placed(geometry.frameRect(node)) };
  }
  if (isCollapsed(selection)) {
    const caret = placed(geometry.caretRect(start));
    return caret && caret.width > 0
      ? { ...shown, areas: [caret] }
      : { ...shown, caret, start: caret, end: caret };
  }
  const near = geometry.blocksOnScreen(window.innerHeight);
  const isNear = ([index = 0]: readonly number[]) => near && index >= near.first && index <= near.last;
  return {
    ...shown,
    areas: areasOf(selection),
    start: isNear(start.path) ? placed(geometry.caretRect(start)) : null,
    end: isNear(end.path) ? placed(geometry.caretRect(end)) : null,
  };
}
