/*
 * Tells somebody with an account, once, where their guest pages are, provided that the core finds
 * an anonymous user, and notes in the key-value storage that it was said.
 */
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { guestPagesStay } from '~/user/auth/guest_pages_note.tsx';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';

const name = 'kGuestPagesTold';

/** Says once where the pages are that somebody wrote here before they had an account. */
export async function tellOfGuestPages({ authenticator }: UserProfilePB): Promise<void> {
  const storage = services.get(keyValueStorageKey);
  // Guests leave before anything is stored, so they can still be told once they have an account.
  if (authenticator === AuthTypePB.Local || (await storage.get(name))) return;
  const guest = await send('GetAnonUser');
  if (guest.kind === 'failure') return;
  showMessage(guestPagesStay(), { lines: 8, duration: 10_000 });
  // This is stored only after the message was shown. A failed request for the guest leaves it
  // unset, and the next call asks again.
  await storage.set(name, 'true');
}
