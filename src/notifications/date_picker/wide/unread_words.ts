import { useEffect, useEffectEvent, useRef } from 'react';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { setApart } from '~/ui_kit/translations/set_apart.ts';

/** Tells the person that what they typed isn't used, and why. Quotes it, as the field may be gone. */
export function tellUnread(words: string, reason: string): void {
  showMessage(`${setApart(words.trim())}: ${reason}`, { lines: 4 });
}

/**
 * Remembers what a field couldn't read, until `forget`. If the field disappears first, as when its picker is closed,
 * `keep` is called with it. Without a `keep` of its own, a message tells the person that it isn't used.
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
