import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import type { TextPlace } from '~/bridge/unsaved/stored_texts.ts';
import { useClosingWork } from '../stack/use_page.ts';
import { Draft, followKeptWords, type KeptWords, keptWords } from './draft.ts';

/**
 * The text of a field whose words are stored elsewhere, and what follows the typing. It is saved 300 ms
 * after the last letter, when the field or its page is left, and when the app goes into the background. What isn't
 * stored when the app ends is stored at its next start, by `place`.
 * Stored text that arrives meanwhile never takes the place of what is being typed. What makes no sense half
 * typed, such as a number, isn't saved in pauses.
 *
 * A field that can come to stand for another thing needs that thing's id as its `key`.
 */
export function useDraft(
  stored: string,
  place: TextPlace | null,
  { plainText = stored, savesInPauses = true }: { plainText?: string; savesInPauses?: boolean } = {},
): { text: string; draft: Draft } {
  const [typed, show] = useState<string>();
  const [draft] = useState(() => new Draft(show, savesInPauses, place));
  useEffect(() => draft.arrive(stored, plainText), [draft, stored, plainText]);
  useLayoutEffect(() => draft.attend(), [draft]);
  useClosingWork(draft.flush);
  return { text: typed ?? stored, draft };
}

/** What the store doesn't have yet, or has refused, of the words that belong to a place. */
export const useKeptWords = (place: TextPlace | null): KeptWords | undefined =>
  useSyncExternalStore(followKeptWords, () => keptWords(place));
