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
  const isClosed = useRef(false);
  const hold = useEffectEvent(() => holdText(place, () => ({ from: [stored], text })));
  useEffect(() => {
    release.current();
    release.current = text.trim() ? hold() : () => {};
  }, [text]);
  useClosingWork((isGivenUp) => {
    isClosed.current = true;
    if (isGivenUp) release.current();
  });
  // A closed field is drawn until it is out of sight. One that goes without being closed goes with the app.
  useEffect(
    () => () => {
      if (isClosed.current) release.current();
    },
    [],
  );
}
