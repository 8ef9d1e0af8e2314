import { caretIn } from '~/editor/core/caret.ts';
import type { Document } from '~/editor/core/document.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { findNode } from '~/editor/core/find_node.ts';
import { caretAt, type Selection } from '~/editor/core/selection.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';

const key = 'caret';

/**
 * Keeps the caret for those who leave the app in the middle of a text and come back, as from another site: the browser
 * opens the page anew. Answers with the end of that.
 */
export function keepCaret(state: EditorState): () => void {
  // Whoever opens this page a second time begins as always.
  sessionStorage.removeItem(key);
  const keep = () => {
    const caret = caretIn(state);
    if (caret && isInSight(state)) sessionStorage.setItem(key, JSON.stringify([caret.node.id, caret.offset]));
  };
  // The text may be gone a moment later.
  addEventListener('pagehide', keep, { capture: true });
  return () => removeEventListener('pagehide', keep, { capture: true });
}

/** Who has scrolled on goes on reading there. */
function isInSight({ selection, services }: EditorState): boolean {
  const box = services.get(EditorServiceKeys.geometry)?.caretRect(selection!.end);
  const sight = services.get(EditorServiceKeys.scrollService)?.visiblePart;
  return !!box && !!sight && box.top >= sight.top && box.bottom <= sight.bottom;
}

/** Where somebody was writing in this text. Null without real keys: a phone's come up only under a finger. */
export function keptCaret({ root }: Document): Selection | null {
  const kept = sessionStorage.getItem(key);
  if (!kept || !matchMedia('(hover: hover)').matches) return null;
  const [id, offset] = JSON.parse(kept) as [string, number];
  const node = findNode(root, id);
  return node?.delta ? caretAt(node.path, Math.min(offset, node.delta.length)) : null;
}
