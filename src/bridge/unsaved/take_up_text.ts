import { ErrorCode } from '~proto/envelope_pb.ts';
import { type TextKind, type TextPlace, textKinds } from './stored_texts.ts';
import { textToStore, type UnsavedText } from './unsaved_text.ts';

/**
 * Stores text that an earlier page couldn't store before it ended. False when a later try may work. `keepRefused` gets
 * what a cell refuses for good, and shows it there again to be corrected or gone on with.
 */
export async function takeUpText(
  { place, from, text }: UnsavedText,
  keepRefused: (place: TextPlace, from: readonly string[], text: string) => void,
): Promise<boolean> {
  // The place has the ids that its own kind asks for.
  const kind = textKinds[place.kind] as TextKind<unknown>;
  const stored = await kind.read(place);
  if (stored.kind === 'failure') return !mayWorkLater(stored.failure.code);
  if (!stored.value) return true;
  const wanted = textToStore(text.trim(), from, stored.value.text, stored.value.isWords);
  if (wanted === stored.value.text) return true;
  const saved = await kind.save(place, wanted);
  if (saved.kind === 'success') return true;
  if (mayWorkLater(saved.failure.code)) return false;
  if (place.kind === 'cell' || place.kind === 'optionSearch') keepRefused(place, from, wanted);
  return true;
}

/** Nobody is signed in, or the store has failed. Everything else would be refused for ever. */
export const mayWorkLater = (code: ErrorCode): boolean =>
  [
    ErrorCode.Internal,
    ErrorCode.UserUnauthorized,
    ErrorCode.RocksdbIOError,
    ErrorCode.ExcessStorageLimited,
  ].includes(code);
