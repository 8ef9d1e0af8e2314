import { useEffect, useEffectEvent, useRef } from 'react';
import type { TextPlace } from '~/bridge/unsaved/stored_texts.ts';
import { holdText } from '~/bridge/unsaved/unsaved_text.ts';
import { useClosingWork } from '../stack/use_page.ts';

/**
 * Holds what somebody is typing for a place that gets it only when they are done: if the app ends before, its next start
 * stores it. `stored` is what is there now. Nothing is held of an empty text, nor of one that was given up.
 */
export function useHeldText(place: TextPlace, stored: string, text: string): void {
  const release = useRef(() => {});
  const hold = useEffectEvent(() => holdText(place, () => ({ from: [stored], text })));
  useEffect(() => {
    release.current = text.trim() ? hold() : () => {};
    return () => release.current();
  }, [text]);
  // Its field is drawn until the sheet is out of sight.
  useClosingWork((isGivenUp) => {
    if (isGivenUp) release.current();
  });
}
