import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { setPageIcon } from '~/workspace/views/change_page.ts';
import type { PageCover } from '~/workspace/views/page_cover.ts';

/** Gives the page another cover, or none. */
export function updateCover(state: EditorState, cover: PageCover | null): void {
  const transaction = createTransaction(state);
  transaction.updateNode(state.document.root, {
    cover_selection_type: `CoverType.${cover?.type ?? 'none'}`,
    cover_selection: cover?.selection ?? null,
  });
  state.apply(transaction, { updateSelection: false });
}

/**
 * Gives the page another icon; an empty text takes it away. The page itself holds it, for tree and cards. The
 * document says it, too, for whoever gets it alone; an undo there couldn't take back the page's own.
 */
export async function updateIcon(state: EditorState, viewId: string, icon: string): Promise<void> {
  const changed = await setPageIcon(viewId, icon);
  if (changed.kind === 'failure') return;
  const transaction = createTransaction(state);
  transaction.updateNode(state.document.root, { selected_icon: icon });
  state.apply(transaction, { recordUndo: false, updateSelection: false });
}
