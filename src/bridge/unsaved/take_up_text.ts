import { ErrorCode } from '~proto/envelope_pb.ts';
import { type TextKind, textKinds } from './stored_texts.ts';
import { textToStore, type UnsavedText } from './unsaved_text.ts';

/** Stores what an earlier page had typed and couldn't store any more. False when that may work later. */
export async function takeUpText({ place, from, text }: UnsavedText): Promise<boolean> {
  // The place has the ids that its own kind asks for.
  const kind = textKinds[place.kind] as TextKind<unknown>;
  const stored = await kind.read(place);
  if (stored.kind === 'failure') return !mayWorkLater(stored.failure.code);
  if (!stored.value) return true;
  const wanted = textToStore(text.trim(), from, stored.value.text, stored.value.isWords);
  if (wanted === stored.value.text) return true;
  const saved = await kind.save(place, wanted);
  return saved.kind === 'success' || !mayWorkLater(saved.failure.code);
}

/** Nobody is signed in, or the store has failed. Everything else would be refused for ever. */
export const mayWorkLater = (code: ErrorCode): boolean =>
  [
    ErrorCode.Internal,
    ErrorCode.UserUnauthorized,
    ErrorCode.RocksdbIOError,
    ErrorCode.ExcessStorageLimited,
  ].includes(code);
