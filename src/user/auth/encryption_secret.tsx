import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { writeClipboard } from '~/platform/clipboard.ts';
import { keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { MobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { openDialog } from '~/ui_kit/dialog/open_dialog.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';

const name = 'kSecretIsKept';
const storage = () => services.get(keyValueStorageKey);

/** Notes that the person has the secret elsewhere, too: they have copied it, or entered it here. */
export const noteKeptSecret = (): Promise<void> => storage().set(name, 'true');

/** Notes that nobody has seen the secret yet, as it is about to be made. */
export const noteNewSecret = (): Promise<void> => storage().remove(name);

export async function copySecret(secret: string): Promise<void> {
  const isCopied = await writeClipboard({ text: secret });
  // In the middle, as the button "Log out" at the lower end of the settings is often pressed next.
  showMessage(t(isCopied ? 'message.copy.success' : 'message.failed'), { place: 'center' });
  if (isCopied) await noteKeptSecret();
}

/**
 * Asks people with encrypted pages to copy their secret before a sign-out, unless they have done so: without it they
 * can't get back to these pages. True when there is nothing to copy, or when they go on without it. `title` says what
 * has happened, where they couldn't know.
 */
export async function offerSecret(title = ''): Promise<boolean> {
  const setting = await send('GetCloudConfig');
  const secret = setting.kind === 'success' && setting.value.encryptSecret;
  if (!secret || (await storage().get(name))) return true;
  const caption = t('settings.menu.secretNeeded');
  const isCopied = await openDialog<boolean>(
    (close) => (
      <MobileConfirmDialog
        title={title}
        caption={caption}
        confirmLabel={t('settings.menu.clickToCopySecret')}
        cancelLabel={t('settings.menu.withoutSecret')}
        onAnswer={(copies) => {
          // Browsers let only a tap write to the clipboard.
          if (copies) void copySecret(secret);
          close(copies);
        }}
      />
    ),
    { label: `${title} ${caption}`.trim() },
  );
  return isCopied === false;
}
