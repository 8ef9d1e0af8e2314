import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { hasUnread } from '~/mobile/shell/has_unread.ts';
import { type PagePath, readAddress } from '~/ui_kit/stack/address.ts';
import { navigate, pushForResult, resume } from '~/ui_kit/stack/navigation.ts';
import { userProfileKey } from '~/user/user_profile.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';
import { handleOpenWorkspaceError } from '../workspace_error/handle_open_workspace_error.tsx';
import { keepPages } from './keep_pages.tsx';
import { takeUpWords } from './take_up_words.ts';
import { whenAtRest } from './when_at_rest.ts';

/** Pages for people who aren't in yet. Whoever is in has nothing to do there. */
const startPaths: readonly string[] = [
  '/',
  '/SignInScreen',
  '/SignUpScreen',
  '/SkipLogInScreen',
  '/WorkspaceStartScreen',
  '/EncryptSecretScreen',
  '/launch_settings',
] satisfies PagePath[];

/** An object for each time that somebody enters their pages; undefined until then. */
let visit: object | undefined;
export const isInside = (): boolean => visit !== undefined;

/** Each launch begins outside. */
export const waitOutside = (): void => {
  visit = undefined;
};

/** Leads a signed-in person to their pages. Whatever stands in the way is shown; `tryAgain` is offered there. */
export async function enterWorkspace(user: UserProfilePB, tryAgain: () => void): Promise<void> {
  const [encryption, setting] = await Promise.all([
    send('CheckEncryptionSign'),
    send('GetCurrentWorkspaceSetting'),
  ]);
  if (encryption.kind === 'failure') return handleOpenWorkspaceError(encryption.failure, tryAgain);
  if (encryption.value.requireSecret) return void navigate('/EncryptSecretScreen');
  if (setting.kind === 'success') return openPages(user);
  if (setting.failure.code !== ErrorCode.RecordNotFound) {
    return handleOpenWorkspaceError(setting.failure, tryAgain);
  }
  await pushForResult<string>('/WorkspaceStartScreen');
  const chosen = await send('GetCurrentWorkspaceSetting');
  if (chosen.kind === 'success') await openPages(user);
  else await handleOpenWorkspaceError(chosen.failure, tryAgain);
}

/** Opens what a reload interrupted, or the page that the address names, or else the home. */
async function openPages(user: UserProfilePB): Promise<void> {
  services.get(userProfileKey).know(user);
  await takeUpWords(user);
  visit = {};
  if (import.meta.env.VITE_CLOUD_CORE) {
    import('../sign_in/notice_return.ts').then(({ noticeReturn }) => noticeReturn()).catch(logError);
    import('../sign_in/tell_of_guest_pages.ts')
      .then(({ tellOfGuestPages }) => tellOfGuestPages(user))
      .catch(logError);
  }
  keepPages().catch(logError);
  followReminders(new URLSearchParams(location.search).get('tapped')).catch(logError);
  if (startPaths.includes(readAddress(location.pathname).path)) void navigate('/home');
  else resume(location.pathname + location.search);
}

/**
 * Reminders keep in step with their dates from then on, and reach the person, whatever is open. Whoever has opened
 * the app by a tap on a notice doesn't wait for that.
 */
async function followReminders(tappedNotice: string | null): Promise<void> {
  const ownVisit = visit;
  // The one before may have been somebody else's.
  hasUnread.state = false;
  if (tappedNotice === null) await whenAtRest();
  const [{ reminderBellKey }, { openReminder }, { markUnread }] = await Promise.all([
    import('~/notifications/reminder_bell.ts'),
    import('~/mobile/notifications/open_reminder.ts'),
    import('~/mobile/notifications/mark_unread.ts'),
  ]);
  // After a restart meanwhile, the new launch does this itself.
  if (visit !== ownVisit) return;
  markUnread();
  services.get(reminderBellKey).follow(openReminder);
  if (tappedNotice !== null) await openReminder(tappedNotice);
}
