import { useEffect, useEffectEvent, useRef } from 'react';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { setApart } from '~/ui_kit/translations/set_apart.ts';

/** Tells whose words don't count, and why: their field may be gone. */
export function tellUnread(words: string, reason: string): void {
  showMessage(`${setApart(words.trim())}: ${reason}`, { lines: 4 });
}

/**
 * Remembers what couldn't be read in a field, until `forget`. When the picker is closed over it, `keep` takes it. Without
 * that the person gets told: the field can't show any more that their words don't count.
 */
export function useUnreadWords(reason: string, keep = (words: string) => tellUnread(words, reason)) {
  const unread = useRef<string>(undefined);
  const isGone = useRef(false);
  const leave = useEffectEvent(() => {
    if (unread.current !== undefined) keep(unread.current);
    unread.current = undefined;
  });
  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
      leave();
    };
  }, []);
  return {
    remember: (words: string) => {
      if (isGone.current) keep(words);
      else unread.current = words;
    },
    forget: () => {
      unread.current = undefined;
    },
  };
}
