import type { TextPlace } from './stored_texts.ts';
import { holdUnsaved, type Unsaved } from './unsaved.ts';

export interface UnsavedText extends Unsaved {
  readonly kind: 'text';
  readonly place: TextPlace;
  /** What the store may have there, as far as the page knows: the text that was changed, and what was sent since. */
  readonly from: readonly string[];
  readonly text: string;
}

/** Holds a text that is being typed or is on its way, until the function that it returns is called. */
export const holdText = (
  place: TextPlace,
  describe: () => Pick<UnsavedText, 'from' | 'text'>,
): (() => void) =>
  holdUnsaved(JSON.stringify(place), (): UnsavedText => ({ kind: 'text', place, ...describe() }));

/** Holds a text while it is on its way to the store. */
export async function holdWhile<Answer>(
  sent: Promise<Answer>,
  place: TextPlace,
  from: string,
  text: string,
): Promise<Answer> {
  const release = holdText(place, () => ({ from: [from], text }));
  return sent.finally(release);
}

let added = 0;

/**
 * Holds what is being typed for something that has no text of its own yet, until the function that it returns is called.
 * Each is held by itself: the next one may follow before the store has the first.
 */
export function holdFirstText(place: TextPlace, words: () => string): () => void {
  const order = String(added++).padStart(6, '0');
  return holdUnsaved(`${JSON.stringify(place)} ${order}`, (): UnsavedText | undefined => {
    const text = words();
    return text.trim() ? { kind: 'text', place, from: [''], text } : undefined;
  });
}

/** Holds the name of something new while that is being made. */
export const holdWhileMade = async <Answer>(
  sent: Promise<Answer>,
  place: TextPlace,
  name: string,
): Promise<Answer> => sent.finally(holdFirstText(place, () => name));

/**
 * What a text becomes that was typed on one of the texts in `from`, while now another may be stored. If somebody has
 * written there meanwhile, both texts stay; where two make no sense, as with numbers, the stored one does.
 */
export function textToStore(typed: string, from: readonly string[], stored: string, isWords = true): string {
  if (from.some((text) => text.trim() === stored.trim())) return typed;
  if (!isWords || stored.includes(typed)) return stored;
  return typed.includes(stored) ? typed : `${stored} ${typed}`;
}
