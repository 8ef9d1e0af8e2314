import { isUnsavedLeft, takeUpUnsaved, writeAs } from '~/bridge/unsaved/unsaved.ts';
import { accountName } from '~/user/cloud/account_name.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';

/** Who can store what is left of each kind. Their programs are loaded when there is something. */
const takers: Readonly<Record<string, () => Promise<(unsaved: never) => Promise<boolean>>>> = {
  text: async () => {
    const [{ takeUpText }, { keepRefused }] = await Promise.all([
      import('~/bridge/unsaved/take_up_text.ts'),
      import('~/ui_kit/draft_text_field/draft.ts'),
    ]);
    return (unsaved) => takeUpText(unsaved, keepRefused);
  },
  firstWords: async () => (await import('~/workspace/pages/first_words.ts')).takeUpFirstWords,
  document: async () => (await import('~/document/session/take_up_document.ts')).takeUpDocument,
  sheet: async () => (await import('~/database/views/grid/clipboard/take_up_sheet.ts')).takeUpSheet,
};

/**
 * Stores what this person had typed right before an earlier page ended, before any screen reads the old text. What
 * others have typed on this device waits for them.
 */
export async function takeUpWords(user: UserProfilePB): Promise<void> {
  writeAs(accountName(user));
  if (!isUnsavedLeft()) return;
  await takeUpUnsaved(async (unsaved) => {
    const taker = await takers[unsaved.kind]?.();
    return taker ? taker(unsaved as never) : false;
  });
}
