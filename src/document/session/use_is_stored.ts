import { useEffect, useState } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { saveQueueKey } from './save_queue.ts';

/**
 * Whether the document is stored as it was when the element came. For what people would take for safe as soon as
 * they see it, such as a picture. One that is refused shows, too: the page tells that it isn't saved.
 */
export function useIsStored(state: EditorState): boolean {
  const queue = state.services.get(saveQueueKey);
  const [isStored, setStored] = useState(queue?.state !== 'saving');
  useEffect(() => {
    if (!isStored) void queue?.settled().then(() => setStored(true));
  }, [queue, isStored]);
  return isStored;
}
