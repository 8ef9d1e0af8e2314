import { type RefObject, useEffectEvent, useLayoutEffect } from 'react';
import { equals } from '~/base/equals.ts';
import type { TextPlace } from '~/bridge/unsaved/stored_texts.ts';

type Field = HTMLInputElement | HTMLTextAreaElement;

interface Left extends Pick<Field, 'value' | 'selectionStart' | 'selectionEnd'> {
  readonly place: TextPlace;
}

/** The field that somebody wrote in when it was taken away, as long as others are drawn in the same moment. */
let left: Left | undefined;

/**
 * Whoever writes in a field goes on in the one that is drawn in its stead, as when the window becomes wide in the
 * middle of a word. `onTaken` gets the text that it had.
 */
export function useGoingOn(
  field: RefObject<Field | null>,
  place: TextPlace | null,
  onTaken: (text: string) => void,
): void {
  const takeOver = useEffectEvent((element: Field) => {
    if (!left || !equals(left.place, place)) return;
    const { value, selectionStart, selectionEnd } = left;
    left = undefined;
    element.focus();
    // Before React writes it, which would take the caret to the end.
    element.value = value;
    element.setSelectionRange(selectionStart, selectionEnd);
    onTaken(value);
  });
  const leave = useEffectEvent((element: Field) => {
    if (!place || document.activeElement !== element) return;
    const { value, selectionStart, selectionEnd } = element;
    left = { place, value, selectionStart, selectionEnd };
    queueMicrotask(() => {
      left = undefined;
    });
  });
  useLayoutEffect(() => {
    const element = field.current!;
    takeOver(element);
    return () => leave(element);
  }, [field]);
}
