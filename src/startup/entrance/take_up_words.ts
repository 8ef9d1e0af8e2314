import { services } from '~/base/services.ts';
import { isUnsavedLeft, takeUpUnsaved, writeAs } from '~/bridge/unsaved/unsaved.ts';
import { cloudEnvKey } from '~/user/cloud/cloud_env.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';

/** Who can store what is left of each kind. Their programs are loaded when there is something. */
const takers: Readonly<Record<string, () => Promise<(unsaved: never) => Promise<boolean>>>> = {
  text: async () => (await import('~/bridge/unsaved/take_up_text.ts')).takeUpText,
  document: async () => (await import('~/document/session/take_up_document.ts')).takeUpDocument,
};

/**
 * Stores what this person had typed right before an earlier page ended, before any screen reads the old text. What
 * others have typed on this device waits for them.
 */
export async function takeUpWords(user: UserProfilePB): Promise<void> {
  writeAs(writerOf(user));
  if (!isUnsavedLeft()) return;
  await takeUpUnsaved(async (unsaved) => {
    const taker = await takers[unsaved.kind]?.();
    return taker ? taker(unsaved as never) : false;
  });
}

/** Two servers may know different people by the same number. Guests have the device in common, and no name. */
function writerOf({ authenticator, id }: UserProfilePB): string | undefined {
  if (authenticator === AuthTypePB.Local) return undefined;
  const { velquistCloudConfig, supabaseConfig } = services.get(cloudEnvKey);
  return `${id} at ${velquistCloudConfig.base_url || supabaseConfig.url}`;
}
