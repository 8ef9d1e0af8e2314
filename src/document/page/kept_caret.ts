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
  /** The browser keeps the page for the way back, as it never does for a reload. */
  readonly isForWayBack: boolean;
}

/**
 * Keeps the caret for those who leave the app in the middle of a text and come back, as from another site: the page
 * begins anew then. Returns what ends that.
 */
export function keepCaret(state: EditorState): () => void {
  const end = new AbortController();
  // The text may be drawn a second time when the last words have come back. Whoever opens it later begins as always.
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
  // The text may be gone a moment later.
  addEventListener('pagehide', keep, { capture: true, signal: end.signal });
  return () => end.abort();
}

/** Who has scrolled on goes on reading there. */
function isInSight({ selection, services }: EditorState): boolean {
  const box = services.get(EditorServiceKeys.geometry)?.caretRect(selection!.end);
  const sight = services.get(EditorServiceKeys.scrollService)?.visiblePart;
  return !!box && !!sight && box.top >= sight.top && box.bottom <= sight.bottom;
}

/**
 * Where somebody was writing in this text. Null without real keys, as a phone's come up only under a finger, and after a
 * reload, which opens a page to be read.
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
