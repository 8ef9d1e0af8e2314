import { caretIn } from '~/editor/core/caret.ts';
import type { Document } from '~/editor/core/document.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { findNode } from '~/editor/core/find_node.ts';
import { caretAt, type Selection } from '~/editor/core/selection.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';

const key = 'caret';

interface KeptCaret {
  readonly block: string;
  readonly offset: number;
  /** Whether the browser keeps the page for its Back button. It never does so for a reload. */
  readonly isForWayBack: boolean;
}

/**
 * Keeps the caret when somebody leaves the app in the middle of a text, such as for another site. On the way back the
 * page is loaded anew, and puts the caret there again. Returns what ends that.
 */
export function keepCaret(state: EditorState): () => void {
  const end = new AbortController();
  // Forgotten at the first press or key: until then, the text may be drawn again with unsaved words.
  const forget = () => sessionStorage.removeItem(key);
  for (const touch of ['pointerdown', 'keydown']) {
    addEventListener(touch, forget, { capture: true, signal: end.signal });
  }
  const keep = ({ persisted }: PageTransitionEvent) => {
    const caret = caretIn(state);
    if (!caret || !isInSight(state)) return;
    const kept: KeptCaret = { block: caret.node.id, offset: caret.offset, isForWayBack: persisted };
    sessionStorage.setItem(key, JSON.stringify(kept));
  };
  // Before other listeners, which may take the text away.
  addEventListener('pagehide', keep, { capture: true, signal: end.signal });
  return () => end.abort();
}

/** Somebody who has scrolled away from the caret is reading, and comes back without it. */
function isInSight({ selection, services }: EditorState): boolean {
  const box = services.get(EditorServiceKeys.geometry)?.caretRect(selection!.end);
  const sight = services.get(EditorServiceKeys.scrollService)?.visiblePart;
  return !!box && !!sight && box.top >= sight.top && box.bottom <= sight.bottom;
}

/**
 * The caret that was kept for this text. Null on phones, whose keyboard only comes up at a tap, and after a reload,
 * which opens a page to be read.
 */
export function keptCaret({ root }: Document): Selection | null {
  const { block, offset, isForWayBack } = read();
  if (!block || typeof offset !== 'number' || !matchMedia('(hover: hover)').matches) return null;
  if (!isForWayBack && isReloaded()) return null;
  const node = findNode(root, block);
  return node?.delta ? caretAt(node.path, Math.min(offset, node.delta.length)) : null;
}

/** Another program at the same address may have left anything there. */
function read(): Partial<KeptCaret> {
  try {
    return JSON.parse(sessionStorage.getItem(key) ?? '{}') ?? {};
  } catch {
    return {};
  }
}

const isReloaded = (): boolean =>
  performance
    .getEntriesByType('navigation')
    .some((entry) => (entry as PerformanceNavigationTiming).type === 'reload');
