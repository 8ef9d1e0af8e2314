import type { Selection } from '~/editor/core/selection.ts';
import type { EditorGeometry } from '../geometry/editor_geometry.ts';

/** What the browser's own search has found in the text, and selected when it was closed. */
export function foundWords(text: Element, geometry: EditorGeometry): Selection | null {
  const selected = getSelection();
  if (!selected || selected.isCollapsed) return null;
  const range = selected.getRangeAt(0);
  const boxes = [...range.getClientRects()];
  const [first, last] = [boxes[0], boxes.at(-1)];
  if (!text.contains(range.commonAncestorContainer) || !first || !last) return null;
  const start = geometry.positionAt({ x: first.left, y: (first.top + first.bottom) / 2 });
  const end = geometry.positionAt({ x: last.right, y: (last.top + last.bottom) / 2 });
  return start && end && { start, end };
}
