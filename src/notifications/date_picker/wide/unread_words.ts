import { useEffect, useRef } from 'react';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { setApart } from '~/ui_kit/translations/set_apart.ts';

/**
 * Remembers what couldn't be read in a field, until `forget`. Who closes the picker over it gets told, with their words:
 * the field can't show any more that they don't count.
 */
export function useUnreadWords(reason: string) {
  const unread = useRef<{ readonly words: string; readonly reason: string }>(undefined);
  useEffect(
    () => () => {
      if (!unread.current) return;
      const { words, reason } = unread.current;
      showMessage(`${setApart(words)}: ${reason}`, { lines: 4 });
    },
    [],
  );
  return {
    remember: (words: string) => {
      unread.current = { words: words.trim(), reason };
    },
    forget: () => {
      unread.current = undefined;
    },
  };
}
