import { useCallback, useSyncExternalStore } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';

/**
 * Reads something at the caret, and draws the element again when it changes. For toolbars only: it reads at each
 * letter, which would take too long for all blocks of a page.
 */
export function useEditorFact<Fact extends boolean | string | null>(
  state: EditorState,
  read: (state: EditorState) => Fact,
): Fact {
  const subscribe = useCallback(
    (changed: () => void) => {
      const stops = [
        state.selectionNotifier.subscribe(changed),
        state.toggledStyles.subscribe(changed),
        state.transactionStream.subscribe(({ time }) => time === 'after' && changed()),
      ];
      return () => {
        for (const stop of stops) stop();
      };
    },
    [state],
  );
  return useSyncExternalStore(subscribe, () => read(state));
}
