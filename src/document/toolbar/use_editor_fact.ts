import { useCallback, useSyncExternalStore } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';

/**
 * What holds at the caret at the moment. The element is drawn again only when the answer is another one. For toolbars: it
 * asks at each letter, and there are many blocks.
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
